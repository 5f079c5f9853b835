#include <gtest/gtest.h>
#include <wingdi.h>
#include <winuser.h>

#include "platform/computer/Desk.h"
#include "platform/computer/TestDisplay.h"
#include "platform/computer/TestProgram.h"

namespace {

using platform::Computer;
using platform::Desk;
using platform::Program;
using platform::TestDisplay;

// A pop-up window without its upper left corner.
TEST_PROGRAM(cornered) {
  WNDCLASSA kind{};
  kind.lpfnWndProc = DefWindowProcA;
  kind.hbrBackground = reinterpret_cast<HBRUSH>(COLOR_BTNFACE + 1);
  kind.lpszClassName = "Cornered";
  RegisterClassA(&kind);
  HWND window = CreateWindowExA(0, "Cornered", "Cornered", WS_POPUP | WS_VISIBLE, 100, 100, 80, 60, nullptr,
                                nullptr, nullptr, nullptr);
  HRGN shape = CreateRectRgn(0, 0, 80, 60), corner = CreateRectRgn(0, 0, 20, 20);
  CombineRgn(shape, shape, corner, RGN_DIFF);
  SetWindowRgn(window, shape, TRUE);
  for (MSG message; GetMessageA(&message, nullptr, 0, 0);) DispatchMessageA(&message);
  return 0;
}

TEST(Display, ShowsWhatLiesBehindACutOffCorner) {
  TestDisplay display;
  display.paintBackground(0x123456);
  Program program = Computer::own().start("cornered");
  Desk desk;
  desk.window("Cornered");
  desk.until([&] { return display.colourAt(125, 125) == "D4D0C8"; });
  EXPECT_EQ(display.colourAt(119, 119), "123456");
  EXPECT_EQ(display.colourAt(120, 119), "D4D0C8");
}

}  // namespace
