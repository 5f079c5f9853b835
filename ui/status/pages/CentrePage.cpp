#include "ui/status/pages/CentrePage.h"

#include <cstring>

#include "ui/status/centre/StatusTexts.h"
#include "ui/status/resources/pages.h"

namespace kiv {

BOOL CentrePage::OnInitDialog() {
  WhiteWindow::OnInitDialog();
  setPicture(IDC_RAIL, IDB_RAIL);
  constexpr UINT kTanks[] = {IDC_TANK_1, IDC_TANK_2, IDC_TANK_3, IDC_TANK_4};
  for (int i = 0; i < 4; ++i) tanks_[i].SubclassDlgItem(kTanks[i], this);
  constexpr auto kPictures = CGUIInkTank::kPictures;
  shownInk_ = centre.ink;
  ink.SetInkInfo(&centre.ink, nullptr);
  ink.InitializeInkTanks(&tanks_[0], kPictures, &tanks_[1], kPictures, &tanks_[2], kPictures, &tanks_[3],
                         kPictures);
  prepare();
  showStatus();
  return TRUE;
}

void CentrePage::showRecords() {
  if (!m_hWnd) return;
  if (std::memcmp(&shownInk_, &centre.ink, sizeof shownInk_) != 0) {
    shownInk_ = centre.ink;
    ink.UpdateInkLevels(&centre.ink);
  }
  showStatus();
}

void CentrePage::show(int control, const CString& text) {
  transbkstatic& shown = label(control);
  CString before;
  shown.GetWindowText(before);
  if (before == text) return;
  shown.SetWindowText(text);
  RedrawUnder(shown);
}

void CentrePage::show(int control, bool isVisible) {
  CWnd& shown = *GetDlgItem(control);
  if (((shown.GetStyle() & WS_VISIBLE) != 0) == isVisible) return;
  shown.ShowWindow(isVisible ? SW_SHOW : SW_HIDE);
  RedrawUnder(shown);
}

void CentrePage::moveUp(int control, int pixels) {
  CRect place = placeInParent(*GetDlgItem(control));
  place.OffsetRect(0, -pixels);
  GetDlgItem(control)->MoveWindow(place);
}

void CentrePage::prepareStatus() {
  hasStatus_ = true;
  prepareHeading(IDC_STATUS, IDS_TITLE_SIZE);
}

void CentrePage::prepareHeading(int control, UINT size) {
  label(control).SetBold();
  label(control).SetSize(getSize(size));
}

void CentrePage::showStatus() {
  constexpr UINT kSigns[] = {IDB_READY, IDB_WORKING, IDB_NEEDS_YOU, IDB_SILENT, IDB_WORKING, IDB_SILENT};
  if (!hasStatus_) return;
  show(IDC_STATUS, getStatusText(centre));
  show(IDC_NEED, getDetailText(centre));
  const UINT sign = kSigns[getStatusKind(centre)];
  if (sign == sign_) return;
  setPicture(IDC_SIGN, sign_ = sign);
  RedrawUnder(*GetDlgItem(IDC_SIGN));
}

void CentrePage::paint(CDC& dc) {
  WhiteWindow::paint(dc);
  ink.DrawTanks(&dc);
}

BOOL CentrePage::PreTranslateMessage(MSG* message) {
  const bool isKey = message->message == WM_KEYDOWN;
  // The tabs turn the pages, no key of the sheet does.
  if (isKey && GetKeyState(VK_CONTROL) < 0 &&
      (message->wParam == VK_TAB || message->wParam == VK_PRIOR || message->wParam == VK_NEXT))
    return TRUE;
  return WhiteWindow::PreTranslateMessage(message);
}

}  // namespace kiv
