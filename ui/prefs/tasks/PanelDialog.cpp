#include "ui/prefs/tasks/PanelDialog.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/window/drawEdge.h"
#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/links/CMemDC.h"

namespace kiv {

IMPLEMENT_DYNAMIC(PanelDialog, CDialog)

BEGIN_MESSAGE_MAP(PanelDialog, CDialog)
  ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

BOOL PanelDialog::OnInitDialog() {
  CDialog::OnInitDialog();
  for (HWND control = ::GetWindow(m_hWnd, GW_CHILD); control; control = ::GetWindow(control, GW_HWNDNEXT))
    FromHandle(control)->SetFont(font_.GetFont());
  return TRUE;
}

void PanelDialog::SetTexts(std::initializer_list<Text> texts) {
  for (const auto& [control, text] : texts)
    (control ? GetDlgItem(control) : this)->SetWindowText(getText(text));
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
