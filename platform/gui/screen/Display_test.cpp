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

LRESULT CALLBACK hear(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  static int times = 0;
  if (message == WM_SETFOCUS) printf("listens %d\n", ++times);
  if (message == WM_KILLFOCUS) puts("leaves");
  if (message == WM_CHAR && wParam == VK_ESCAPE) DestroyWindow(window);
  if (message == WM_CHAR) printf("hears %c\n", static_cast<char>(wParam));
  if (message == WM_DESTROY) PostQuitMessage(0);
  return DefWindowProcA(window, message, wParam, lParam);
}

/// Until Escape.
TEST_PROGRAM(listens) {
  WNDCLASSA kind{};
  kind.lpfnWndProc = hear;
  kind.lpszClassName = "Listener";
  RegisterClassA(&kind);
  CreateWindowExA(0, "Listener", "Listener", WS_POPUP | WS_VISIBLE, 100, 100, 80, 60, nullptr, nullptr,
                  nullptr, nullptr);
  for (MSG message; GetMessageA(&message, nullptr, 0, 0) > 0;) {
    TranslateMessage(&message);
    DispatchMessageA(&message);
  }
  return 0;
}

// A wizard's next program, or help: without a manager nobody but they themselves can see to it.
TEST(Display, KeysGoToTheProgramThatOpenedLastAndComeBackWhenItCloses) {
  TestDisplay display;
  display.clickAt(900, 700);  // a pointer over a window would bring it keys
  Program first = Computer::own().start("listens");
  first.waitForOutput("listens 1");
  Program second = Computer::own().start("listens");
  first.waitForOutput("leaves");
  display.key("a");
  second.waitForOutput("hears a");
  display.key("Escape");
  EXPECT_EQ(second.wait(), 0u);
  first.waitForOutput("listens 2");
  display.key("b");
  first.waitForOutput("hears b");
  EXPECT_EQ(first.output().find("hears a"), std::string::npos);
}

// A manager that turns through the windows, or shows its menu, hears the release of Alt in the program's place.
TEST(Display, TakesNoLetterForOneWithAltAfterTheManagersKeys) {
  TestDisplay display;
  display.startManager();
  Program program = Computer::own().start("listens");
  program.waitForOutput("listens 1");
  display.key("alt+Tab");
  display.key("a");
  program.waitForOutput("hears a");
  display.key("alt+space");
  display.key("Escape");
  display.key("b");
  program.waitForOutput("hears b");
}

}  // namespace
