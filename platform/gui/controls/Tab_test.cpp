#include "platform/gui/controls/TestParent.h"

using namespace platform;

namespace {

HWND addTabs(TestParent& parent, RECT place, DWORD style, std::initializer_list<const char*> titles) {
  HWND tabs = parent.add(WC_TABCONTROLA, "", style, place);
  WPARAM index = 0;
  for (auto* title : titles) {
    TCITEMA item{TCIF_TEXT, 0, 0, const_cast<LPSTR>(title), 0, 0, 0};
    SendMessageA(tabs, TCM_INSERTITEMA, index++, reinterpret_cast<LPARAM>(&item));
  }
  return tabs;
}
RECT placeOf(HWND tabs, int index) {
  RECT place{};
  SendMessageA(tabs, TCM_GETITEMRECT, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(&place));
  return place;
}

}  // namespace

// Sheets are laid out by these numbers.
TEST(Tab, LeavesItsPageTheSameRoomInAllSheets) {
  TestParent parent;
  HWND tabs = addTabs(parent, {0, 0, 200, 100}, 0, {"General", "Ports"});
  RECT page{0, 0, 200, 100};
  SendMessageA(tabs, TCM_ADJUSTRECT, FALSE, reinterpret_cast<LPARAM>(&page));
  EXPECT_EQ(page.left, 4);
  EXPECT_EQ(page.top, 25);
  EXPECT_EQ(page.right, 196);
  EXPECT_EQ(page.bottom, 96);
  SendMessageA(tabs, TCM_ADJUSTRECT, TRUE, reinterpret_cast<LPARAM>(&page));
  EXPECT_EQ(page.top, 0);
}

TEST(Tab, AsksBeforeItLeavesAPage) {
  TestParent parent;
  HWND tabs = addTabs(parent, {0, 0, 200, 100}, 0, {"General", "Ports"});
  RECT second = placeOf(tabs, 1);
  bool refuses = true;
  parent.onMessage = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
    return message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lParam)->code == TCN_SELCHANGING && refuses;
  };
  click(tabs, {second.left + 5, second.top + 5});
  EXPECT_EQ(SendMessageA(tabs, TCM_GETCURSEL, 0, 0), 0);
  refuses = false;
  parent.heard();
  click(tabs, {second.left + 5, second.top + 5});
  EXPECT_EQ(SendMessageA(tabs, TCM_GETCURSEL, 0, 0), 1);
  EXPECT_EQ(parent.heard(), "1:-552 1:-551");
  key(tabs, VK_LEFT);
  EXPECT_EQ(SendMessageA(tabs, TCM_GETCURSEL, 0, 0), 0);
}

TEST(Tab, PutsTheChosenRowOnThePage) {
  TestParent parent;
  HWND tabs = addTabs(parent, {0, 0, 120, 100}, TCS_MULTILINE, {"Quality", "Paper", "Layout", "Colour"});
  ASSERT_EQ(SendMessageA(tabs, TCM_GETROWCOUNT, 0, 0), 2);
  EXPECT_GT(placeOf(tabs, 0).top, placeOf(tabs, 3).top);
  SendMessageA(tabs, TCM_SETCURSEL, 3, 0);
  EXPECT_LT(placeOf(tabs, 0).top, placeOf(tabs, 3).top);
}
