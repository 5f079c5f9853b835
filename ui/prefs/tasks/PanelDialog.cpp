#include "ui/prefs/tasks/PanelDialog.h"

#include <utility>

#include "ui/prefs/Help.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/window/drawEdge.h"
#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/links/CMemDC.h"

namespace kiv {

IMPLEMENT_DYNAMIC(PanelDialog, CDialog)

BEGIN_MESSAGE_MAP(PanelDialog, CDialog)
  ON_WM_ERASEBKGND()
  ON_WM_HELPINFO()
END_MESSAGE_MAP()

BOOL PanelDialog::OnInitDialog() {
  CDialog::OnInitDialog();
  setFonts(*this, font_);
  return TRUE;
}

void PanelDialog::OnHelp() {
  LaunchHelpTopic(settings_, helpTopic_);
}

void PanelDialog::SetTexts(UINT title, std::initializer_list<ControlText> texts) {
  SetWindowText(getText(title));
  setTexts(*this, {texts.begin(), texts.size()}, font_);
}

void PanelDialog::AddBands(CWnd& page, std::initializer_list<Band> bands) {
  for (const Band& band : bands) {
    InsetWind& window = *bands_.emplace_back(std::make_unique<InsetWind>());
    window.SubclassDlgItem(static_cast<UINT>(band.control), &page);
    if (band.title)
      window.Initialize(getText(band.caption), getText(band.title), getText(band.text));
    else
      window.Initialize(getText(band.caption));
  }
}

BOOL PanelDialog::PreTranslateMessage(MSG* message) {
  if (message->message == WM_MOUSEMOVE) highlightBandAt(message->pt);
  return CDialog::PreTranslateMessage(message);
}

void PanelDialog::highlightBandAt(CPoint point) {
  InsetWind* under = nullptr;
  for (auto& band : bands_) {
    CRect place;
    band->GetWindowRect(place);
    if (band->IsWindowVisible() && place.PtInRect(point)) under = band.get();
  }
  if (InsetWind* before = std::exchange(highlighted_, under); before != under) {
    if (before) before->UnHighlight();
    if (under) under->Highlight();
  }
}

BOOL PanelDialog::OnEraseBkgnd(CDC* target) {
  CMemDC dc(target);
  const COLORREF face = GetSysColor(COLOR_BTNFACE), shadow = GetSysColor(COLOR_BTNSHADOW);
  CRect area;
  GetClientRect(area);
  dc.FillSolidRect(area, shadow);
  CRect panel = placeInParent(*GetDlgItem(IDC_TASK_PANEL));
  dc.FillSolidRect(panel, face);
  drawEdge(dc, panel, face, 0);
  panel.DeflateRect(1, 1);
  drawEdge(dc, panel, GetSysColor(COLOR_BTNHIGHLIGHT), shadow);
  drawOn(dc);
  return FALSE;
}

}  // namespace kiv
