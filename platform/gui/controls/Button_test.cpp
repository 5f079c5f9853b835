/*
 * Drives button windows through clicks, keys, focus changes and paints, and compares what the
 * parent hears or what is drawn. Each test has its own TestParent, whose heard() gives the reports
 * since it was last asked, so a check also empties the record for the next one. The order of steps
 * therefore counts: one added between two checks changes what the second sees.
 */
#include "platform/gui/controls/TestParent.h"

using namespace platform;

namespace {

// The button's place among those added, counted from 1, and the notification code. 0 is
// BN_CLICKED, so a click on the third button reads "3:0".
constexpr const char* kClicked = "1:0";

bool isChecked(HWND button) {
  return SendMessageA(button, BM_GETCHECK, 0, 0);
}

}  // namespace

TEST(Button, ReportsAClickThatBeginsAndEndsInIt) {
  TestParent parent;
  HWND button = parent.add("BUTTON", "OK", BS_PUSHBUTTON);
  click(button);
  EXPECT_EQ(parent.heard(), kClicked);

  press(button, {5, 5});
  EXPECT_TRUE(SendMessageA(button, BM_GETSTATE, 0, 0) & BST_PUSHED);
  release(button, {5, 300});
  EXPECT_EQ(parent.heard(), "") << "released outside";
  release(button, {5, 5});
  EXPECT_EQ(parent.heard(), "") << "not pressed";
  press(button, {5, 5});
  // Losing the capture ends the press, so the release that follows inside the button is no click.
  SetCapture(parent);
  ReleaseCapture();
  release(button, {5, 5});
  EXPECT_EQ(parent.heard(), "") << "somebody took the mouse";

  key(button, VK_SPACE);
  EXPECT_EQ(parent.heard(), kClicked);
}

// Programs disable controls by their style alone.
TEST(Button, DisabledByItsStyleDoesNothing) {
  TestParent parent;
  HWND button = parent.add("BUTTON", "OK", BS_PUSHBUTTON);
  // No WM_ENABLE comes with a style written this way, so a button that remembered its state would
  // still click.
  SetWindowLongA(button, GWL_STYLE, GetWindowLongA(button, GWL_STYLE) | static_cast<LONG>(WS_DISABLED));
  key(button, VK_SPACE);
  SendMessageA(button, BM_CLICK, 0, 0);
  EXPECT_EQ(parent.heard(), "");
}

TEST(Button, MayBeDestroyedByItsClick) {
  TestParent parent;
  HWND button = parent.add("BUTTON", "Close", BS_PUSHBUTTON);
  parent.onReport = [&](int, int) {
    // The report comes from within the button's own handler, which must have let go of the mouse
    // before it and must outlive the window after it.
    EXPECT_NE(GetCapture(), button);
    DestroyWindow(button);
  };
  click(button);
  EXPECT_FALSE(IsWindow(button));
}

TEST(Button, KeepsOneOfAGroupChecked) {
  TestParent parent;
  HWND radios[4];
  // WS_GROUP on 0 and 3 makes 0 to 2 one group and lets 3 begin the next.
  for (int i = 0; i < 4; ++i)
    radios[i] = parent.add("BUTTON", "", BS_AUTORADIOBUTTON | (i == 0 || i == 3 ? WS_GROUP : 0));
  SendMessageA(radios[0], BM_SETCHECK, BST_CHECKED, 0);
  SendMessageA(radios[3], BM_SETCHECK, BST_CHECKED, 0);
  EXPECT_EQ(parent.heard(), "") << "programs know what they check";
  click(radios[2]);
  EXPECT_EQ(parent.heard(), "3:0") << "once, although the focus came, too";
  EXPECT_FALSE(isChecked(radios[0]));
  EXPECT_TRUE(isChecked(radios[2]));
  EXPECT_TRUE(isChecked(radios[3])) << "of the next group";
  EXPECT_TRUE(GetWindowLongA(radios[2], GWL_STYLE) & LONG{WS_TABSTOP});
  EXPECT_FALSE(GetWindowLongA(radios[0], GWL_STYLE) & LONG{WS_TABSTOP});
}

// Programs choose by giving the focus.
TEST(Button, TakesTheFocusForAClickWhenItIsAnUncheckedRadioButton) {
  TestParent parent;
  HWND first = parent.add("BUTTON", "", BS_AUTORADIOBUTTON | WS_GROUP);
  HWND second = parent.add("BUTTON", "", BS_AUTORADIOBUTTON);
  SetFocus(first);
  EXPECT_EQ(parent.heard(), kClicked);
  SetFocus(second);
  EXPECT_EQ(parent.heard(), "2:0");
  SetFocus(parent);
  SetFocus(second);
  EXPECT_EQ(parent.heard(), "") << "it is checked";
  SendMessageA(first, BM_SETDONTCLICK, TRUE, 0);
  SetFocus(first);
  EXPECT_EQ(parent.heard(), "") << "an activated window gives the focus back";
}

// A picture button answers to SELECT and FOCUS by invalidating the parent, which paints it again.
TEST(Button, LetsItsOwnerDrawOneActionAtATimeAndComesToRest) {
  TestParent parent;
  HWND button = parent.add("BUTTON", "", BS_OWNERDRAW);
  parent.rest();
  std::string drawn;
  parent.onMessage = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
    if (message != WM_DRAWITEM) return 0;
    auto& item = *reinterpret_cast<DRAWITEMSTRUCT*>(lParam);
    drawn += std::to_string(item.itemAction) + ":" + std::to_string(item.itemState) + " ";
    // Not for ODA_DRAWENTIRE: each paint would then ask for another, without end.
    if (item.itemAction != ODA_DRAWENTIRE) InvalidateRect(parent, nullptr, TRUE);
    return TRUE;
  };
  parent.onReport = [&](int, int) { drawn += "click "; };
  click(button);
  // Action and state: focus taken (4, state 16), pressed (2, 16 + 1), released (2, 16). The three
  // invalidations wait for rest() and become one whole drawing there, "1:16 ".
  EXPECT_EQ(drawn, "4:16 2:17 2:16 click ");
  drawn.clear();
  parent.rest();
  EXPECT_EQ(drawn, "1:16 ");
  drawn.clear();
  EnableWindow(button, FALSE);
  parent.rest();
  EXPECT_TRUE(drawn.ends_with("1:4 ")) << drawn;
}

// What the parent has painted shows through, unless it gives a brush.
TEST(Button, StandsOnTheGroundThatItsParentWants) {
  TestParent parent(40, 20);
  parent.add("BUTTON", "", BS_AUTOCHECKBOX, {0, 0, 40, 20});
  EXPECT_EQ(parent.picture().at(39, 0), 0xD4D0C8u);
  parent.onMessage = [](UINT message, WPARAM, LPARAM) -> LRESULT {
    return message == WM_CTLCOLORSTATIC ? reinterpret_cast<LRESULT>(GetSysColorBrush(COLOR_HIGHLIGHT)) : 0;
  };
  InvalidateRect(parent, nullptr, TRUE);
  EXPECT_EQ(parent.picture().at(39, 0), 0x0A246Au);
}
