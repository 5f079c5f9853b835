// Controls that stand for a number: up-down, progress bar, slider, address.

#include "platform/gui/controls/TestParent.h"

using namespace platform;

namespace {

// The up-down takes the control added before it as its buddy, stands at its right end, writes its
// number there and answers its arrow keys.
constexpr DWORD kBeside = UDS_AUTOBUDDY | UDS_ALIGNRIGHT | UDS_SETBUDDYINT | UDS_ARROWKEYS;

RECT placeOf(HWND control) {
  RECT place{};
  GetWindowRect(control, &place);
  // A RECT is taken as two points, so both corners are turned from screen into parent coordinates
  // in one call.
  MapWindowPoints(nullptr, GetParent(control), reinterpret_cast<POINT*>(&place), 2);
  return place;
}

}  // namespace

TEST(UpDown, StandsInTheRightEndOfTheFieldBeforeIt) {
  TestParent parent;
  HWND edit = parent.add("EDIT", "", WS_BORDER, {86, 74, 146, 94});
  HWND upDown = parent.add(UPDOWN_CLASSA, "", kBeside, {0, 0, 21, 10});
  // The field ran from 86 to 146 and gives up the up-down's 21 pixels, which leaves 125.
  EXPECT_EQ(placeOf(edit).right, 125);
  RECT place = placeOf(upDown);
  EXPECT_EQ(place.left, 125);
  EXPECT_EQ(place.right, 146);
  // The height comes from the field, not from the 10 asked for.
  EXPECT_EQ(place.bottom - place.top, 20);
}

TEST(UpDown, CountsInItsFieldAndStopsAtTheEnds) {
  TestParent parent;
  HWND edit = parent.add("EDIT", "", WS_BORDER | ES_NUMBER);
  HWND upDown = parent.add(UPDOWN_CLASSA, "", kBeside, {0, 0, 21, 20});
  // UDM_SETRANGE has the upper end in the low word, so this is 10 to 12.
  SendMessageA(upDown, UDM_SETRANGE, 0, MAKELONG(12, 10));
  EXPECT_EQ(textOf(edit), "") << "a range writes nothing";
  SendMessageA(upDown, UDM_SETPOS, 0, 11);
  EXPECT_EQ(textOf(edit), "11");
  // From 11 the first click reaches 12, and the other two must stay there.
  for (int i = 0; i < 3; ++i) click(upDown, {5, 2});
  EXPECT_EQ(textOf(edit), "12");
  SetWindowTextA(edit, "10");
  EXPECT_EQ(SendMessageA(upDown, UDM_GETPOS, 0, 0), 10) << "what people write counts";
  key(edit, VK_UP);
  EXPECT_EQ(textOf(edit), "11");
  SetWindowTextA(edit, "99");
  // 99 is beyond the range, which the answer shows by a high word that is not 0.
  EXPECT_TRUE(HIWORD(static_cast<uintptr_t>(SendMessageA(upDown, UDM_GETPOS, 0, 0))));
}

TEST(Progress, BeginsAgainBeyondItsEnd) {
  TestParent parent(102, 12);
  HWND bar = parent.add(PROGRESS_CLASSA, "", WS_BORDER, {0, 0, 102, 12});
  SendMessageA(bar, PBM_SETRANGE, 0, MAKELONG(0, 10));
  SendMessageA(bar, PBM_SETSTEP, 4, 0);
  // 4 and 8 fit within 10. The next step would be 12, which is 2 beyond the end and so becomes 2.
  for (int expected : {4, 8, 2}) {
    SendMessageA(bar, PBM_STEPIT, 0, 0);
    EXPECT_EQ(SendMessageA(bar, PBM_GETPOS, 0, 0), expected);
    Sheet shown = parent.picture();
    // Between its edges the bar has 100 pixels, 10 for each unit, beginning at 1. Position 4
    // therefore fills 1 to 40 and leaves 41 empty.
    EXPECT_EQ(shown.at(expected * 10, 5), 0x0A246Au);
    EXPECT_EQ(shown.at(expected * 10 + 1, 5), 0xD4D0C8u);
  }
}

TEST(Slider, ReportsByScrollMessagesWithItsHandle) {
  TestParent parent;
  HWND slider = parent.add(TRACKBAR_CLASSA, "", TBS_HORZ, {0, 0, 127, 30});
  SendMessageA(slider, TBM_SETRANGE, TRUE, MAKELONG(0, 10));
  SendMessageA(slider, TBM_SETPAGESIZE, 0, 3);
  std::string heard;
  parent.onMessage = [&](UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
    if (message != WM_HSCROLL || lParam != reinterpret_cast<LPARAM>(slider)) return 0;
    heard += std::to_string(LOWORD(wParam)) + "/" + std::to_string(HIWORD(wParam)) + "=" +
             std::to_string(SendMessageA(slider, TBM_GETPOS, 0, 0)) + " ";
    return 0;
  };
  key(slider, VK_RIGHT);
  // Code 1 is a step and 8 the end of the movement. The position is already new when the parent
  // asks for it.
  EXPECT_EQ(heard, "1/0=1 8/0=1 ");
  heard.clear();
  click(slider, {110, 10});
  // A page is 3, so the click leads from 1 to 4.
  EXPECT_EQ(heard, "3/0=4 8/0=4 ") << "a page towards the pointer";
  heard.clear();
  // Each unit takes 10 pixels, so the thumb at 4 stands at 13 + 40, and the drag to 13 + 70 means
  // 7.
  press(slider, {13 + 40, 10});
  SendMessageA(slider, WM_MOUSEMOVE, MK_LBUTTON, MAKELONG(13 + 70, 10));
  release(slider, {13 + 70, 10});
  // Only the two thumb codes, 5 while dragging and 4 on release, carry the position in the high
  // word.
  EXPECT_EQ(heard, "5/7=7 4/7=7 8/0=7 ");
}

TEST(IpAddress, MovesOnByItselfAndKeepsToItsRange) {
  TestParent parent;
  HWND address = parent.add(WC_IPADDRESSA, "", WS_BORDER, {0, 0, 120, 20});
  SetFocus(address);
  // GetFocus() is asked for each letter, because the focus moves from field to field during the
  // typing.
  for (char letter : std::string_view("192.168.0.300")) type(GetFocus(), {&letter, 1});
  SetFocus(parent);
  DWORD typed = 0;
  EXPECT_EQ(SendMessageA(address, IPM_GETADDRESS, 0, reinterpret_cast<LPARAM>(&typed)), 4);
  // 300 is more than a field can hold and is cut to 255.
  EXPECT_EQ(typed, static_cast<DWORD>(MAKEIPADDRESS(192, 168, 0, 255)));
}
