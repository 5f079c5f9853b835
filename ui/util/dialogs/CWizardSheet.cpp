#include "ui/util/dialogs/CWizardSheet.h"

#include <algorithm>

namespace kiv {

IMPLEMENT_DYNAMIC(CWizardSheet, CPropertySheet)

BEGIN_MESSAGE_MAP(CWizardSheet, CPropertySheet)
  ON_WM_ACTIVATE()
END_MESSAGE_MAP()

// The owner is the window that is active when the sheet opens: callers pass their own, which may be hidden by then.
CWizardSheet::CWizardSheet(CWnd*) : m_rectPlacement(0, 0, 0, 0) {}
CWizardSheet::CWizardSheet(const CRect& placement, CWnd*) : m_rectPlacement(placement) {}

int CWizardSheet::ShowPageNumber(int page) {
  if (page < 0 || page >= GetPageCount()) return kStayed;
  SetActivePage(page);
  return kTurned;
}

BOOL CWizardSheet::OnInitDialog() {
  ModifyStyle(WS_SYSMENU, m_bSysMenu ? WS_SYSMENU : 0);
  CWnd& tabs = *GetDlgItem(ID_PSTABCONTROL);
  CRect area;
  tabs.GetWindowRect(area);
  ScreenToClient(area);
  return m_rectPlacement.right ? fillPlacement(tabs, area) : shrinkToPages(tabs, area);
}

BOOL CWizardSheet::fillPlacement(CWnd& tabs, CRect area) {
  constexpr int kTabsHeight = 32;
  // How far frame and caption of the sheet lie outside, and what its owner keeps beside it.
  constexpr int kFrame = 4, kCaption = 22, kOwnersMargin = 32;
  area.right = std::min<LONG>(area.right, m_rectPlacement.Width() - kFrame);
  tabs.MoveWindow(0, m_nDistanceFromTop, area.Width(), kTabsHeight);
  BOOL result = Default() != 0;
  prepareTabs(tabs);
  hideButtons();
  MoveWindow(m_rectPlacement.left - kFrame, m_rectPlacement.top - kCaption,
             m_rectPlacement.right - kOwnersMargin, m_rectPlacement.bottom);
  return result;
}

BOOL CWizardSheet::shrinkToPages(CWnd& tabs, const CRect& area) {
  // A page begins so far inside the tab control, whose own edges then lie outside the sheet.
  constexpr int kPageLeft = 4, kPageTop = 25;
  prepareTabs(tabs);
  hideButtons();
  tabs.MoveWindow(-kPageLeft, -kPageTop, area.Width(), area.Height());
  SetWindowPos(nullptr, 0, 0, area.Width() - kPageLeft, area.Height() - kPageLeft,
               SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
  return Default() != 0;
}

void CWizardSheet::prepareTabs(CWnd& tabs) {
  if (m_bNoTabs) {
    tabs.ShowWindow(SW_HIDE);
    tabs.EnableWindow(FALSE);
  }
  if (!m_bStacked) tabs.ModifyStyle(TCS_MULTILINE, 0);
}

/// Disabled, too, so that no key presses them.
void CWizardSheet::hideButtons() {
  for (int id : {IDOK, IDCANCEL, ID_APPLYNOW, IDHELP})
    if (CWnd* button = GetDlgItem(id)) {
      button->ShowWindow(SW_HIDE);
      button->EnableWindow(FALSE);
    }
}

}  // namespace kiv
