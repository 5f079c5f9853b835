/*
 * Tests list boxes and combo boxes as a program and a person meet them: messages fill and question
 * them, clicks and keys choose. What reaches the parent is read with heard(), which gives control
 * number and notification code as "1:1" and begins afresh after each call. Calls to it without a
 * check therefore drop the reports of the setup. The expected places rest on rows 13 pixels high.
 */
#include "platform/gui/controls/TestParent.h"

using namespace platform;

namespace {

LRESULT send(HWND list, UINT message, WPARAM wParam = 0, const void* lParam = nullptr) {
  return SendMessageA(list, message, wParam, reinterpret_cast<LPARAM>(lParam));
}
void fill(HWND list, UINT message, std::initializer_list<const char*> texts) {
  for (auto* text : texts) send(list, message, 0, text);
}

HWND openList(HWND combo) {
  RECT place{};
  send(combo, CB_GETDROPPEDCONTROLRECT, 0, &place);
  // The rectangle is in screen coordinates, and a point just inside it finds the list, which is a
  // window apart from its combo box.
  return WindowFromPoint({place.left + 3, place.top + 3});
}

constexpr DWORD kCombo = CBS_DROPDOWNLIST | WS_TABSTOP;

}  // namespace

TEST(ListBox, KeepsOrderUnlessItSorts) {
  TestParent parent;
  for (bool sorts : {false, true}) {
    HWND list = parent.add("LISTBOX", "", sorts ? LBS_SORT : 0);
    fill(list, LB_ADDSTRING, {"Usb 1", "parallel 1", "Serial 1"});
    char first[20];
    send(list, LB_GETTEXT, 0, first);
    // Sorting ignores capitals: by plain character codes "Usb 1" would come before "parallel 1".
    EXPECT_STREQ(first, sorts ? "parallel 1" : "Usb 1");
    // "SER" matches the beginning of "Serial 1" in any capitals. That row is the second when
    // sorted and the third when not.
    EXPECT_EQ(send(list, LB_SELECTSTRING, static_cast<WPARAM>(-1), "SER"), sorts ? 1 : 2);
    EXPECT_EQ(send(list, LB_GETCURSEL), sorts ? 1 : 2);
  }
}

TEST(ListBox, ReportsWhatPeopleChoose) {
  TestParent parent;
  HWND list = parent.add("LISTBOX", "", LBS_NOTIFY, {0, 0, 100, 60});
  fill(list, LB_ADDSTRING, {"one", "two", "three"});
  SetFocus(list);
  send(list, LB_SETCURSEL, 0);
  parent.heard();
  // Height 15 lies in the second row, which covers 13 to 25, so row 1 is chosen.
  click(list, {5, 15});
  EXPECT_EQ(send(list, LB_GETCURSEL), 1);
  EXPECT_EQ(parent.heard(), "1:1");
  // The first key goes from row 1 to row 2, the last one. The second changes nothing and so must
  // not be reported.
  key(list, VK_DOWN);
  key(list, VK_DOWN);
  EXPECT_EQ(parent.heard(), "1:1") << "the second key leads nowhere";
  type(list, "o");
  EXPECT_EQ(send(list, LB_GETCURSEL), 0);
}

TEST(ListBox, EndsWithAWholeRow) {
  TestParent parent;
  auto height = [](HWND list) {
    RECT place{};
    GetWindowRect(list, &place);
    return place.bottom - place.top;
  };
  HWND list = parent.add("LISTBOX", "", WS_BORDER, {0, 0, 100, 60});
  // Of 60 pixels the border takes 4, and the other 56 hold four whole rows, so the box shrinks to
  // 56.
  EXPECT_EQ(height(list), 4 * 13 + 4);
  MoveWindow(list, 0, 0, 100, 31, TRUE);
  // A later move is rounded as well: 31 less 4 leaves 27, room for two rows, which makes 30.
  EXPECT_EQ(height(list), 2 * 13 + 4);
  EXPECT_EQ(height(parent.add("LISTBOX", "", WS_BORDER | LBS_NOINTEGRALHEIGHT, {0, 0, 100, 60})), 60);
}

// Whoever places a combo box says how high its list is, and reads how high the closed box was.
TEST(ComboBox, ShowsAsManyRowsAsItsHeightHasRoomFor) {
  TestParent parent;
  HWND combo = parent.add("COMBOBOX", "", kCombo, {10, 10, 130, 72});
  fill(combo, CB_ADDSTRING, {"Parallel 1", "Parallel 2", "Serial 1", "Usb 1"});
  RECT place{};
  GetWindowRect(combo, &place);
  // The window is only as high as the closed box, although it was made 62 high; the rest counts
  // for the list.
  EXPECT_EQ(place.bottom - place.top, 21);
  EXPECT_EQ(send(combo, CB_GETITEMHEIGHT, static_cast<WPARAM>(-1)), 15);
  EXPECT_EQ(send(combo, CB_GETITEMHEIGHT, 0), 13);
  MoveWindow(combo, 10, 10, 120, 15 + 3 * 13 + 4 * GetSystemMetrics(SM_CYEDGE), TRUE);
  MoveWindow(combo, 10, 10, 120, 21, TRUE);  // as high as it is: the list stays
  send(combo, CB_GETDROPPEDCONTROLRECT, 0, &place);
  // Three of the four rows fit, and 2 pixels are border. The second move, to the closed height,
  // must not have changed this.
  EXPECT_EQ(place.bottom - place.top, 3 * 13 + 2);
}

TEST(ComboBox, TellsOfAChoiceThatCanBeReadAlready) {
  TestParent parent;
  HWND combo = parent.add("COMBOBOX", "", kCombo, {10, 10, 130, 100});
  fill(combo, CB_ADDSTRING, {"Parallel 1", "Serial 1", "Usb 1"});
  send(combo, CB_SETCURSEL, 0);
  SetFocus(combo);
  parent.heard();
  std::string read;
  parent.onReport = [&](int, int code) {
    if (code == CBN_SELENDOK || code == CBN_SELCHANGE) read += textOf(combo) + "|";
  };
  key(combo, VK_DOWN);
  // CBN_SELENDOK is 9 and CBN_SELCHANGE is 1. The callback reads the new text at both, so the
  // choice must be stored before the first of them is sent.
  EXPECT_EQ(parent.heard(), "1:9 1:1");
  EXPECT_EQ(read, "Serial 1|Serial 1|");

  press(combo, {5, 5});
  HWND list = openList(combo);
  ASSERT_NE(list, combo);
  // The open list leaves the focus with the combo box, which goes on receiving the keys.
  EXPECT_EQ(GetFocus(), combo);
  // 29 pixels down is the third row, "Usb 1".
  click(list, {5, 2 * 13 + 3});
  // The list opens (7) and closes (8) before the choice is told (9, then 1).
  EXPECT_EQ(parent.heard(), "1:7 1:8 1:9 1:1");
  EXPECT_EQ(textOf(combo), "Usb 1");
  EXPECT_FALSE(IsWindow(list));
}

TEST(ComboBox, GivesAnOpenListUp) {
  TestParent parent;
  HWND combo = parent.add("COMBOBOX", "", kCombo, {10, 10, 130, 100});
  HWND button = parent.add("BUTTON", "", BS_PUSHBUTTON, {150, 10, 200, 40});
  fill(combo, CB_ADDSTRING, {"one", "two"});
  SetFocus(combo);
  MSG escape{combo, WM_KEYDOWN, VK_ESCAPE, 0, 0, {}};
  // The message in lParam lets the combo box answer for a single key: it claims Escape only while
  // its list is open, and a closed one leaves it to the dialog.
  EXPECT_FALSE(send(combo, WM_GETDLGCODE, 0, &escape) & DLGC_WANTMESSAGE) << "the dialog's key";
  send(combo, CB_SHOWDROPDOWN, TRUE);
  EXPECT_TRUE(send(combo, WM_GETDLGCODE, 0, &escape) & DLGC_WANTMESSAGE);
  key(combo, VK_DOWN);
  key(combo, VK_ESCAPE);
  EXPECT_FALSE(send(combo, CB_GETDROPPEDSTATE));
  // Escape drops the row that Down had marked, so again nothing is chosen.
  EXPECT_EQ(send(combo, CB_GETCURSEL), CB_ERR);

  send(combo, CB_SHOWDROPDOWN, TRUE);
  SetFocus(button);
  EXPECT_FALSE(send(combo, CB_GETDROPPEDSTATE));
  // Leaving an open list in which no key has marked a row chooses nothing.
  EXPECT_EQ(send(combo, CB_GETCURSEL), CB_ERR);

  SetFocus(combo);
  send(combo, CB_SHOWDROPDOWN, TRUE);
  // End marks the last row, 1. Unlike Escape, losing the focus keeps that row.
  key(combo, VK_END);
  SetFocus(button);
  EXPECT_EQ(send(combo, CB_GETCURSEL), 1) << "Tab keeps what the keys have marked";
}

TEST(ComboBox, LetsPeopleWriteWhatIsInNoRow) {
  TestParent parent;
  HWND combo = parent.add("COMBOBOX", "", CBS_DROPDOWN, {10, 10, 130, 100});
  fill(combo, CB_ADDSTRING, {"150 dpi", "300 dpi"});
  SetFocus(combo);
  // The focus given to the combo box is passed on to the edit inside it, so typing has to go to
  // that window.
  HWND edit = GetFocus();
  EXPECT_EQ(GetParent(edit), combo);
  parent.heard();
  type(edit, "200");
  EXPECT_EQ(textOf(combo), "200");
  EXPECT_EQ(send(combo, CB_GETCURSEL), CB_ERR);
  // Each of the three letters gives CBN_EDITUPDATE (6) and then CBN_EDITCHANGE (5).
  EXPECT_EQ(parent.heard(), "1:6 1:5 1:6 1:5 1:6 1:5");
  // The written text belongs to no row, so Down starts at the first one.
  key(edit, VK_DOWN);
  EXPECT_EQ(textOf(combo), "150 dpi");
  parent.rest();
  InvalidateRect(combo, nullptr, FALSE);
  EXPECT_EQ(parent.picture().at(15, 15), 0x0A246Au) << "it does not paint over its edit";
  InvalidateRect(parent, nullptr, TRUE);
  EXPECT_EQ(parent.picture().at(15, 15), 0x0A246Au) << "its parent does, and the edit comes back";
  // Only the style bit is set, without EnableWindow, so the painting has to read the style itself.
  SetWindowLongA(combo, GWL_STYLE, GetWindowLongA(combo, GWL_STYLE) | LONG{WS_DISABLED});
  InvalidateRect(combo, nullptr, TRUE);
  EXPECT_EQ(parent.picture().at(15, 15), 0xD4D0C8u) << "disabled by its style alone";
}
