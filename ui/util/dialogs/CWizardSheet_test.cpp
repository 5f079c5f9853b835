/*
 * Runs a wizard of three pages, first as a modal window and then as a child of another dialog, and
 * checks its place, its style and its steps between pages. A page turns clicks on its buttons into
 * calls on the sheet that holds it, so the wizard can be led by clicks, by keys or by direct
 * calls. The modal loop runs through desk.run while the test's body looks at the window, so a test
 * has to close the window before it asks for the result.
 */
#include "ui/util/dialogs/CWizardSheet.h"

#include <gtest/gtest.h>

#include "platform/computer/Desk.h"

using kiv::CWizardSheet;
using platform::Area;
using platform::Desk;

namespace {

constexpr int kBack = 101, kNext = 102, kClose = 103;

class Page : public CPropertyPage {
public:
  explicit Page(UINT id) : CPropertyPage(id) {}

private:
  // Holds only while the page's direct parent is the sheet, so it may be called only from a page
  // that has been created in one.
  CWizardSheet& sheet() { return *static_cast<CWizardSheet*>(GetParent()); }
  void OnBack() { sheet().MoveBackPage(); }
  void OnNext() {
    // On the last page the sheet stays where it is, and the box is what the user gets instead of a
    // next page.
    if (sheet().MoveForwardPage() == CWizardSheet::kStayed)
      sheet().MessageBox("That was all.", "Wizard's end");
  }
  // DoModal answers this 7, by which the tests see that it was this button that ended the wizard.
  void OnClose() { sheet().ExitWizard(7); }
  DECLARE_MESSAGE_MAP()
};
BEGIN_MESSAGE_MAP(Page, CPropertyPage)
  ON_BN_CLICKED(kBack, &Page::OnBack)
  ON_BN_CLICKED(kNext, &Page::OnNext)
  ON_BN_CLICKED(kClose, &Page::OnClose)
END_MESSAGE_MAP()

struct Wizard : CWizardSheet {
  template <class... Placement>
  explicit Wizard(const Placement&... placement) : CWizardSheet(placement...) {
    // The pages are members of this class and so are constructed after the base, but before this
    // body. That is why they are added here.
    for (Page& page : pages) AddPage(&page);
    SetWizardTitle("Wizard");
  }
  // In the sheet's client coordinates, so negative numbers lie outside its client area.
  CRect placeOf(CWnd& window) const {
    CRect place;
    window.GetWindowRect(place);
    ScreenToClient(place);
    return place;
  }
  using CWizardSheet::m_bSysMenu;

  Page pages[3] = {Page(1), Page(2), Page(3)};
};

TEST(WizardSheet, ShowsNothingButItsPages) {
  Desk desk;
  Wizard wizard;
  wizard.NoTabs();
  auto result = desk.run([&] { return wizard.DoModal(); });
  auto window = desk.window("Wizard");
  EXPECT_EQ(window.area(), (Area{0, 0, 304, 233}));
  EXPECT_FALSE(wizard.GetStyle() & WS_SYSMENU);
  EXPECT_EQ(wizard.placeOf(wizard.pages[0]), CRect(0, 0, 300, 208));
  CTabCtrl& tabs = *wizard.GetTabControl();
  EXPECT_FALSE(tabs.IsWindowVisible());
  EXPECT_FALSE(tabs.IsWindowEnabled());
  // The tab control surrounds the page: it ends at -4 + 308 = 304 and -25 + 237 = 212, which is 4
  // beyond the page's 300 and 208, and its row of tabs lies above the client area.
  EXPECT_EQ(wizard.placeOf(tabs), CRect(CPoint(-4, -25), CSize(308, 237)));

  EXPECT_EQ(wizard.GetTotalPages(), 3);
  // 1001 answers a step that was made and 1002 one that was not. Pages count from 0, so -1 and 3
  // are the nearest numbers outside.
  EXPECT_EQ(wizard.MoveBackPage(), 1002);
  EXPECT_EQ(wizard.ShowPageNumber(-1), 1002);
  EXPECT_EQ(wizard.ShowPageNumber(3), 1002);
  EXPECT_EQ(wizard.GetCurrentPage(), 0);
  EXPECT_EQ(wizard.ShowPageNumber(2), 1001);
  EXPECT_EQ(wizard.GetCurrentPage(), 2);
  EXPECT_EQ(wizard.MoveForwardPage(), 1002);
  EXPECT_EQ(wizard.MoveBackPage(), 1001);
  EXPECT_EQ(wizard.GetCurrentPage(), 1);
  window.click(kClose);
  EXPECT_EQ(result.get(), 7);
}

TEST(WizardSheet, IsLedByKeysAlone) {
  Desk desk;
  Wizard wizard;
  wizard.NoTabs();
  auto result = desk.run([&] { return wizard.DoModal(); });
  auto window = desk.window("Wizard");
  window.key("Alt+N").key("Alt+N").key("Escape");
  EXPECT_EQ(wizard.GetCurrentPage(), 2);
  // The box has to be closed before the wizard takes keys again.
  window.key("Alt+N");
  desk.window("Wizard's end").key("Enter");
  window.key("Alt+B").key("Tab").key("Space");
  EXPECT_EQ(wizard.GetCurrentPage(), 2) << "back by its letter, and on by the next button";
  window.key("Alt+C");
  EXPECT_EQ(result.get(), 7);
}

TEST(WizardSheet, KeepsItsCloseBoxWhenItShall) {
  Desk desk;
  Wizard wizard;
  wizard.m_bSysMenu = TRUE;
  auto result = desk.run([&] { return wizard.DoModal(); });
  auto window = desk.window("Wizard");
  EXPECT_TRUE(wizard.GetStyle() & WS_SYSMENU);
  window.click(kClose);
  result.get();
}

/// Its wizard takes a part of it.
class Owner : public CDialog {
public:
  Owner() : CDialog(4) {}
  Wizard wizard{CRect(10, 30, 410, 330)};

protected:
  BOOL OnInitDialog() override {
    CDialog::OnInitDialog();
    // Set before Create. The 5 comes back below as the top of the tab control.
    wizard.SetDistanceFromTop(5);
    return wizard.Create(this, WS_CHILD | WS_VISIBLE | WS_CAPTION | DS_MODALFRAME, WS_EX_CONTROLPARENT);
  }
};

TEST(WizardSheet, FillsItsPlacement) {
  Desk desk;
  Owner owner;
  auto result = desk.run([&] { return owner.DoModal(); });
  auto window = desk.window("Owner");
  CRect sheet;
  owner.wizard.GetWindowRect(sheet);
  owner.ScreenToClient(sheet);
  EXPECT_EQ(sheet, CRect(CPoint(6, 8), CSize(378, 330)));
  CTabCtrl& tabs = *owner.wizard.GetTabControl();
  EXPECT_EQ(owner.wizard.placeOf(tabs), CRect(CPoint(0, 5), CSize(308, 32)));
  EXPECT_TRUE(tabs.IsWindowVisible());
  window.choose(ID_PSTABCONTROL, "Third");
  EXPECT_EQ(owner.wizard.GetCurrentPage(), 2);
  window.close();
  result.get();
}

}  // namespace
