/*
 * Tries property sheets in three forms: a plain modal one, one stripped down to its pages, and one
 * that is a child of a dialog. Each test starts DoModal() through desk.run(), works the window by
 * the ids of its controls, and gets the modal result from result.get(). The same two pages serve
 * all of them: the first has a button that leads to the second, and the second refuses to be
 * applied without a name.
 */
#include <afxdlgs.h>
#include <gtest/gtest.h>

#include "platform/computer/Desk.h"

using platform::Area;
using platform::Desk;

namespace {

constexpr UINT kFirst = 2, kSecond = 3;  // 300 x 200 pixels each
constexpr int kNext = 1010, kField = 1011, kDone = 1012;

/// A sheet without tabs and buttons, whose pages lead themselves.
class Wizard : public CPropertySheet {
public:
  Wizard() : CPropertySheet("Wizard") {}

protected:
  BOOL OnInitDialog() override {
    CRect tabs, sheet, ok;
    CWnd* tab = GetDlgItem(ID_PSTABCONTROL);
    tab->GetWindowRect(tabs);
    tab->ShowWindow(SW_HIDE);
    GetWindowRect(sheet);
    GetDlgItem(IDOK)->GetWindowRect(ok);
    // The new height reaches from the sheet's top edge to the top of OK, which cuts off the row of
    // buttons.
    resize(sheet.Width(), ok.top - sheet.top);
    // Hidden buttons could still be pressed by Enter or Escape, so they are disabled too. A button
    // that the sheet lacks is skipped.
    for (int id : {IDOK, IDCANCEL, ID_APPLYNOW, IDHELP})
      if (CWnd* button = GetDlgItem(id)) button->ShowWindow(SW_HIDE), button->EnableWindow(FALSE);
    // Moves the tab control's border and tabs out of the client area to the left and top, so that
    // the page begins at its corner.
    tab->MoveWindow(-4, -25, tabs.Width(), tabs.Height());
    resize(tabs.Width() - 4, tabs.Height() - 4);
    return Default() != 0;
  }

private:
  void resize(int width, int height) {
    SetWindowPos(nullptr, 0, 0, width, height, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
  }
};

class FirstPage : public CPropertyPage {
public:
  FirstPage() : CPropertyPage(kFirst) {}

protected:
  // The parent of a page is its sheet, and 1 is the index of the page added second.
  void OnNext() { static_cast<CPropertySheet*>(GetParent())->SetActivePage(1); }
  DECLARE_MESSAGE_MAP()
};
BEGIN_MESSAGE_MAP(FirstPage, CPropertyPage)
  ON_BN_CLICKED(kNext, &FirstPage::OnNext)
END_MESSAGE_MAP()

class SecondPage : public CPropertyPage {
public:
  SecondPage() : CPropertyPage(kSecond) {}
  CString name;
  bool isApplied = false;

protected:
  void DoDataExchange(CDataExchange* exchange) override { DDX_Text(exchange, kField, name); }
  // A refusal here keeps the sheet open, and isApplied shows the last answer.
  BOOL OnApply() override { return isApplied = !name.IsEmpty(); }
  // The value is neither IDOK nor IDCANCEL, so the test can tell this end from the others.
  void OnDone() { static_cast<CPropertySheet*>(GetParent())->EndDialog(1001); }
  DECLARE_MESSAGE_MAP()
};
BEGIN_MESSAGE_MAP(SecondPage, CPropertyPage)
  ON_BN_CLICKED(kDone, &SecondPage::OnDone)
END_MESSAGE_MAP()

TEST(Sheets, ShowTheirPagesAndEndWhenAllAgree) {
  Desk desk;
  FirstPage first;
  SecondPage second;
  CPropertySheet sheet("Printer");
  sheet.AddPage(&first);
  sheet.AddPage(&second);
  sheet.m_psh.dwFlags |= PSH_NOAPPLYNOW;
  auto result = desk.run([&] { return sheet.DoModal(); });

  auto window = desk.window("Printer");
  EXPECT_EQ(window.rows(ID_PSTABCONTROL), (std::vector<std::string>{"First", "Second"}));
  EXPECT_EQ(sheet.GetActivePage(), &first);
  window.click(kNext);
  EXPECT_EQ(sheet.GetActivePage(), &second);
  // The second page is active with an empty field, so OnApply() refuses.
  window.click(IDOK);
  EXPECT_FALSE(window.isGone()) << "the second page has no name yet";
  window.type(kField, "Office").key("Enter");
  EXPECT_EQ(result.get(), IDOK);
  EXPECT_EQ(second.name, "Office");
  EXPECT_TRUE(second.isApplied);

  // Works because each run makes new handles for the pages.
  result = desk.run([&] { return sheet.DoModal(); });  // with the same pages again
  desk.window("Printer").key("Escape");
  EXPECT_EQ(result.get(), IDCANCEL);
}

TEST(Sheets, CanLoseAllButTheirPages) {
  Desk desk;
  FirstPage first;
  SecondPage second;
  Wizard wizard;
  wizard.AddPage(&first);
  wizard.AddPage(&second);
  auto result = desk.run([&] { return wizard.DoModal(); });

  auto window = desk.window("Wizard");
  // The tab control is 308 x 229, and resize() took 4 off each: 304 x 225. The frame takes 6 and
  // 25 of that, which leaves 298 x 200 inside.
  EXPECT_EQ(window.area(), (Area{0, 0, 304, 225}));
  EXPECT_EQ(window.inside().width, 298);
  EXPECT_EQ(window.inside().height, 200);
  CRect page;
  first.GetWindowRect(page);
  wizard.ScreenToClient(page);
  // The page keeps its full 300 pixels, so 2 of them lie beyond the client area's right edge.
  EXPECT_EQ(page, CRect(0, 0, 300, 200));
  // Centred on a screen 1024 pixels wide: 720 are left over, 360 on each side.
  EXPECT_EQ(window.left(), (1024 - 304) / 2);

  window.click(kNext).key("Escape").click(kDone);  // its Cancel is disabled
  EXPECT_EQ(result.get(), 1001);
}

/// Has a sheet of its own below its controls, and leads its pages by a button.
class Preferences : public CDialog {
public:
  Preferences() : CDialog(1) {
    sheet.AddPage(&first);
    sheet.AddPage(&second);
  }
  FirstPage first;
  SecondPage second;
  // Declared after the pages, so it is destroyed before them and its pointers to them stay valid.
  CPropertySheet sheet;

protected:
  BOOL OnInitDialog() override {
    CDialog::OnInitDialog();
    EXPECT_TRUE(sheet.Create(this, WS_CHILD | WS_VISIBLE, WS_EX_CONTROLPARENT));
    // A page gets its window when it is first selected, and both are moved below. Ending with 0
    // leaves the first page in front.
    for (int page : {1, 0}) sheet.SetActivePage(page);  // so that both have their window
    sheet.GetTabControl()->ShowWindow(SW_HIDE);
    sheet.MoveWindow(214, 0, 86, 120);  // beside the dialog's own controls
    for (CPropertyPage* page : {sheet.GetPage(0), sheet.GetPage(1)}) page->MoveWindow(0, 0, 86, 120);
    return TRUE;
  }
};

TEST(Sheets, AreAtHomeInADialog) {
  Desk desk;
  Preferences preferences;
  auto result = desk.run([&] { return preferences.DoModal(); });
  auto window = desk.window("Settings");
  // The field is on the second page, which is not active yet.
  EXPECT_FALSE(window.isVisible(kField));
  window.click(kNext).type(kField, "Hall");
  EXPECT_TRUE(window.hasFocus(kField));
  window.key("Ctrl+Tab");
  EXPECT_EQ(preferences.sheet.GetActivePage(), &preferences.second) << "its tabs are hidden";
  window.key("Enter");  // belongs to the dialog
  EXPECT_EQ(result.get(), IDOK);
  // The sheet's window is a child of the dialog's and goes with it, and the object must notice.
  EXPECT_EQ(preferences.sheet.m_hWnd, nullptr);
}

}  // namespace
