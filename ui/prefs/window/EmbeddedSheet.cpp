/*
 * Creates a property sheet as a child window, hides its tabs and buttons while it initializes, and
 * then stretches the active page over it.
 */
#include "ui/prefs/window/EmbeddedSheet.h"

namespace kiv {

IMPLEMENT_DYNAMIC(EmbeddedSheet, CPropertySheet)

void EmbeddedSheet::embed(CWnd& parent, const CRect& place) {
  Create(&parent, WS_CHILD | WS_VISIBLE | WS_TABSTOP, WS_EX_CONTROLPARENT);
  ::SetWindowPos(m_hWnd, HWND_TOP, place.left, place.top, place.Width(), place.Height(), SWP_NOACTIVATE);
  showPage(GetActiveIndex());
}

BOOL EmbeddedSheet::OnInitDialog() {
  const BOOL result = CPropertySheet::OnInitDialog();
  // Not every sheet has all of these, hence the check.
  for (int id : {ID_PSTABCONTROL, IDOK, IDCANCEL, ID_APPLYNOW, IDHELP})
    if (CWnd* control = GetDlgItem(id)) control->ShowWindow(SW_HIDE);
  return result;
}

void EmbeddedSheet::showPage(int index) {
  SetActivePage(index);
  CRect area;
  GetClientRect(area);
  // Must follow SetActivePage(), which creates a page on first use and places it within the tab
  // control's area.
  if (CPropertyPage* page = GetActivePage()) page->MoveWindow(area, FALSE);
  Invalidate();
}

}  // namespace kiv
