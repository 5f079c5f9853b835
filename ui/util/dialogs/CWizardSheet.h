#pragma once
#include <afxdlgs.h>

namespace kiv {

/// The base of every window that leads through pages: a property sheet that shows nothing but its pages, which have
/// buttons of their own and ask the sheet to turn.
///
/// It is as large as its largest page; or, made with a placement, it fills that rectangle of its owner's client area
/// and may keep its tabs. All settings count until the window is made.
class CWizardSheet : public CPropertySheet {
  DECLARE_DYNAMIC(CWizardSheet)
public:
  /// What turning answers: the page is there, or nothing has changed because there is no such page.
  static constexpr int kTurned = 1001, kStayed = 1002;

  explicit CWizardSheet(CWnd* parent = nullptr);
  explicit CWizardSheet(const CRect& placement, CWnd* parent = nullptr);

  void NoTabs() { m_bNoTabs = TRUE; }
  /// Of the tabs, in a placed sheet.
  void SetDistanceFromTop(int distance) { m_nDistanceFromTop = distance; }
  void SetWizardTitle(LPCSTR text) { SetTitle(text); }
  /// Does not reach a window that is already there.
  void SetWizardTitle(UINT stringId) { m_strCaption.LoadString(stringId); }

  int GetCurrentPage() const { return GetPageIndex(GetActivePage()); }
  int GetTotalPages() const { return GetPageCount(); }
  int MoveForwardPage() { return ShowPageNumber(GetCurrentPage() + 1); }
  int MoveBackPage() { return ShowPageNumber(GetCurrentPage() - 1); }
  /// Answers kTurned even when the page that shows refuses to be left.
  int ShowPageNumber(int page);
  void ExitWizard(int result) { EndDialog(result); }

protected:
  /// A deriving class sets m_bSysMenu before it calls this one.
  BOOL OnInitDialog() override;
  /// Keeps from the sheet what windows do by themselves then: the pages look after the focus.
  void OnActivate(UINT, CWnd*, BOOL) {}
  DECLARE_MESSAGE_MAP()

  CRect m_rectPlacement;  // none when its right edge is 0
  BOOL m_bNoTabs = FALSE;
  int m_nDistanceFromTop = 0;
  BOOL m_bModal = TRUE;  // for deriving classes, which must know how to end
  BOOL m_bSysMenu = FALSE;

private:
  BOOL fillPlacement(CWnd& tabs, CRect tabsArea);
  BOOL shrinkToPages(CWnd& tabs, const CRect& tabsArea);
  void prepareTabs(CWnd& tabs);
  void hideButtons();
};

}  // namespace kiv
