#pragma once
// Property sheets and their pages. Sheet and pages are objects of their own: a sheet deletes none, and a page can be
// added again to another sheet. How a sheet is laid out stands in prsht.h.

#include <vector>

#include "../afxcmn/tabs.h"
#include "../afxwin/dialog.h"
#include "../prsht.h"

class AFX_CLASS CPropertyPage : public CDialog {
  DECLARE_DYNCREATE(CPropertyPage)
public:
  CPropertyPage() = default;
  /// The caption is a string's number; 0 leaves that of the template.
  explicit CPropertyPage(UINT id, UINT captionId = 0);

  /// Enables the sheet's Apply button, or disables it when no page has changed.
  void SetModified(BOOL changed = TRUE);

  /// The page comes to the front. FALSE takes the next one instead.
  virtual BOOL OnSetActive() { return TRUE; }
  /// It is to be left, also for OK and Apply: takes the values from the controls. FALSE keeps it.
  virtual BOOL OnKillActive() { return UpdateData(); }
  /// OK or Apply was pressed. FALSE keeps the sheet open.
  virtual BOOL OnApply();
  virtual void OnReset() { OnCancel(); }
  void OnOK() override {}
  void OnCancel() override {}

  BOOL PreTranslateMessage(MSG* message) override;

  PROPSHEETPAGEA m_psp{};

protected:
  BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) override;
  DECLARE_MESSAGE_MAP()

  CString m_strCaption;

private:
  friend class CPropertySheet;
  HPROPSHEETPAGE describe();
};

class AFX_CLASS CPropertySheet : public CWnd {
  DECLARE_DYNAMIC(CPropertySheet)
public:
  CPropertySheet() : CPropertySheet(LPCSTR{}) {}
  explicit CPropertySheet(UINT captionId, CWnd* parent = nullptr, UINT firstPage = 0);
  explicit CPropertySheet(LPCSTR caption, CWnd* parent = nullptr, UINT firstPage = 0);

  // Before the window is made:

  void AddPage(CPropertyPage* page) { m_pages.push_back(page); }
  void RemovePage(CPropertyPage* page) { std::erase(m_pages, page); }
  void RemovePage(int index) { m_pages.erase(m_pages.begin() + index); }
  /// Several rows of tabs, as it is from the start, or one that scrolls.
  void EnableStackedTabs(BOOL stacked) { m_bStacked = stacked; }

  /// Waits until it has ended: IDOK, IDCANCEL, or what EndDialog was given. -1 when it cannot be made.
  virtual INT_PTR DoModal();
  using CWnd::Create;
  /// Modeless: a child with WS_CHILD, else a window of its own. A style of -1 is the usual frame.
  virtual BOOL Create(CWnd* parent = nullptr, DWORD style = static_cast<DWORD>(-1), DWORD extendedStyle = 0);
  /// A modeless one is destroyed.
  void EndDialog(int result);

  int GetPageCount() const { return static_cast<int>(m_pages.size()); }
  CPropertyPage* GetPage(int index) const { return m_pages[static_cast<size_t>(index)]; }
  /// -1 when it is not in the sheet.
  int GetPageIndex(CPropertyPage* page) const;
  int GetActiveIndex() const;
  CPropertyPage* GetActivePage() const;
  BOOL SetActivePage(int index);
  BOOL SetActivePage(CPropertyPage* page) { return SetActivePage(GetPageIndex(page)); }
  CTabCtrl* GetTabControl() const;
  /// Of the window, or before there is one of that to come. The style is 0 or PSH_PROPTITLE.
  void SetTitle(LPCSTR text, UINT style = 0);
  BOOL PressButton(int button) { return PostMessage(PSM_PRESSBUTTON, static_cast<WPARAM>(button)); }

  /// Tabs, pages and buttons stand in their places, but no tab has a title and no page shows: that is done by the base,
  /// or by Default(). A sheet that nobody has moved is centred afterwards.
  virtual BOOL OnInitDialog() { return Default() != 0; }
  BOOL PreTranslateMessage(MSG* message) override;

  /// For flags such as PSH_NOAPPLYNOW.
  PROPSHEETHEADERA m_psh{};

protected:
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
  BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
  DECLARE_MESSAGE_MAP()

  std::vector<CPropertyPage*> m_pages;
  CString m_strCaption;
  CWnd* m_pParentWnd;
  BOOL m_bStacked = TRUE;
  BOOL m_bModeless = FALSE;

private:
  INT_PTR run(CWnd* parent, DWORD flags, PFNPROPSHEETCALLBACK callback);

  mutable CTabCtrl tabs_;
};
