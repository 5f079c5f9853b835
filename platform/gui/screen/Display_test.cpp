/*
 * Tests what the screen shows and which program gets the keys when windows overlap, open, close or
 * come up. Small test programs open the windows and print the messages they receive. The tests act
 * through the display's mouse and keyboard or by posted messages, then wait for a printed line or
 * a pixel's colour before the next step, for the programs run on their own time. `hear` is the
 * common window procedure: `listens` uses it directly and `coloured` through comeUp.
 */
#include <gtest/gtest.h>
#include <wingdi.h>
#include <winuser.h>

#include <optional>
#include <string>
#include <utility>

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
  // Windows takes a system colour as a brush only with 1 added, so that colour 0 is not taken for
  // no brush.
  kind.hbrBackground = reinterpret_cast<HBRUSH>(COLOR_BTNFACE + 1);
  kind.lpszClassName = "Cornered";
  RegisterClassA(&kind);
  HWND window = CreateWindowExA(0, "Cornered", "Cornered", WS_POPUP | WS_VISIBLE, 100, 100, 80, 60, nullptr,
                                nullptr, nullptr, nullptr);
  HRGN shape = CreateRectRgn(0, 0, 80, 60), corner = CreateRectRgn(0, 0, 20, 20);
  CombineRgn(shape, shape, corner, RGN_DIFF);
  // From here on the system owns `shape`, so the program must neither use nor delete it.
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
  // Once the window's inside has its colour, it has been painted and the corner can be judged.
  desk.until([&] { return display.colourAt(125, 125) == "D4D0C8"; });
  // The cut reaches from 100 to 119 on the screen, since a region leaves out its right and lower
  // edges. This is its last pixel, and the next one to the right belongs to the window.
  EXPECT_EQ(display.colourAt(119, 119), "123456");
  EXPECT_EQ(display.colourAt(120, 119), "D4D0C8");
}

LRESULT CALLBACK hear(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  // Numbered so that a test can wait for the second time without being content with the first
  // line.
  static int times = 0;
  if (message == WM_SETFOCUS) printf("listens %d\n", ++times);
  if (message == WM_KILLFOCUS) puts("leaves");
  // Leads to WM_DESTROY, which ends the message loop and lets the program return 0.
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
  // Zero stands for WM_QUIT and -1 for an error; both end the loop.
  for (MSG message; GetMessageA(&message, nullptr, 0, 0) > 0;) {
    // Makes WM_CHAR out of key presses; without it `hear` would report no letters.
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
  // Only now have the keys moved on, so the letter below cannot reach the first program by being
  // early.
  first.waitForOutput("leaves");
  display.key("a");
  second.waitForOutput("hears a");
  display.key("Escape");
  EXPECT_EQ(second.wait(), 0u);
  first.waitForOutput("listens 2");
  display.key("b");
  first.waitForOutput("hears b");
  // Looked at last, when the first program has surely handled everything typed before the "b".
  EXPECT_EQ(first.output().find("hears a"), std::string::npos);
}

// What a program wants of its window while others lie above it:
constexpr UINT kTip = WM_APP, kUp = WM_APP + 1, kCalled = WM_APP + 2;

LRESULT CALLBACK comeUp(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == kTip) {
    // The tip is of the same class, so its messages come here, too. Its title is empty, so a
    // search for a window by its colour does not find it, and it is shown without being activated.
    ShowWindow(CreateWindowExA(WS_EX_TOPMOST, "Coloured", "", WS_POPUP, 100, 100, 9, 9, window, nullptr,
                               nullptr, nullptr),
               SW_SHOWNOACTIVATE);
    puts("has a tip");
  }
  if (message == kUp) SetWindowPos(window, HWND_TOPMOST, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
  if (message == kCalled) SetForegroundWindow(window);
  static bool isLit = false;
  // Only the first move of a visit prints and asks for WM_MOUSELEAVE. Windows forgets the request
  // once it has sent that message, so each visit needs a new one.
  if (message == WM_MOUSEMOVE && !std::exchange(isLit, true)) {
    TRACKMOUSEEVENT request{sizeof request, TME_LEAVE, window, 0};
    TrackMouseEvent(&request);
    puts("is lit");
  }
  if (message == WM_MOUSELEAVE) {
    isLit = false;
    puts("is dark");
  }
  return hear(window, message, wParam, lParam);
}

/// A window of that colour, "FF0000" say, which says what it hears. The second one lies over the right part of the
/// first.
TEST_PROGRAM(coloured) {
  const DWORD colour = std::stoul(words[1], nullptr, 16);
  WNDCLASSA kind{};
  kind.lpfnWndProc = comeUp;
  // RGB takes red, green and blue one by one: FF0000 shifted by 16 gives FF for red, and the other
  // two come out as 0.
  kind.hbrBackground = CreateSolidBrush(RGB(colour >> 16, colour >> 8 & 0xFF, colour & 0xFF));
  kind.lpszClassName = "Coloured";
  RegisterClassA(&kind);
  // The colour is also the title, by which Covered::post finds the window. It is 200 wide and 100
  // high: from 100 and 200, as Covered starts them, the two windows share x from 200 to 299.
  CreateWindowExA(0, "Coloured", words[1].c_str(), WS_POPUP | WS_CAPTION | WS_VISIBLE, std::stoi(words[2]),
                  100, 200, 100, nullptr, nullptr, nullptr, nullptr);
  for (MSG message; GetMessageA(&message, nullptr, 0, 0) > 0;) {
    TranslateMessage(&message);
    DispatchMessageA(&message);
  }
  return 0;
}

// Runs each test with and without a window manager. Every test starts with the red window opened
// first, the green one lying over its right part and the keys with green; the waits in the
// constructor make sure of that order.
class Covered : public testing::TestWithParam<bool> {
protected:
  Covered() {
    if (GetParam()) display_.startManager();
    display_.clickAt(900, 700);
    red_.emplace(Computer::own().start("coloured FF0000 100"));
    red_->waitForOutput("listens 1");
    green_.emplace(Computer::own().start("coloured 00FF00 200"));
    red_->waitForOutput("leaves");
    expectAbove("00FF00");
  }
  static void post(const char* title, UINT message) {
    PostMessageA(FindWindowA("Coloured", title), message, 0, 0);
  }
  void expectAbove(const std::string& colour) {
    // This point lies in both windows, so its colour tells which one is on top.
    desk_.until([&] { return display_.colourAt(250, 150) == colour; });
  }
  /// Of the red window.
  bool isCaptionGrey() {
    // In the title bar, just right of the tip, which covers 100 to 108. Grey means that red, green
    // and blue are equal, as in 808080.
    const std::string colour = display_.colourAt(110, 104);
    return colour.substr(0, 2) == colour.substr(2, 2) && colour.substr(0, 2) == colour.substr(4);
  }

  TestDisplay display_;
  Desk desk_;
  // Declared last, so the programs are destroyed before the display they draw on.
  std::optional<Program> red_, green_;
};
INSTANTIATE_TEST_SUITE_P(Display, Covered, testing::Bool(),
                         [](auto& test) { return test.param ? "WithAManager" : "WithoutOne"; });

// A new cartridge, say, while somebody writes a letter.
TEST_P(Covered, WindowsComeUpAndLeaveTheKeysToWhoTypesUntilTheyAreCalled) {
  post("FF0000", kTip);
  red_->waitForOutput("has a tip");
  // The tip belongs to red and lies above all, yet red itself must not have risen with it.
  EXPECT_EQ(display_.colourAt(250, 150), "00FF00");
  post("FF0000", kUp);
  expectAbove("FF0000");
  // Red's program takes itself to have the focus, but the letter typed next must still reach
  // green.
  red_->waitForOutput("listens 2");
  display_.key("a");
  green_->waitForOutput("hears a");
  EXPECT_TRUE(isCaptionGrey());
  post("FF0000", kCalled);
  green_->waitForOutput("leaves");
  display_.key("b");
  red_->waitForOutput("hears b");
  // With the keys the title bar gets its colour back; this may take a moment, so it is waited for.
  desk_.until([&] { return !isCaptionGrey(); });
}

TEST_P(Covered, WindowsComeUpWhenTheyAreClicked) {
  // Here red lies uncovered, left of where green begins at 200.
  display_.clickAt(150, 150);
  expectAbove("FF0000");
  red_->waitForOutput("listens 2");
  post("00FF00", kUp);
  expectAbove("00FF00");
  display_.clickAt(150, 150);  // it has the keys already
  expectAbove("FF0000");
}

TEST_P(Covered, WindowsAreLitWhileTheMouseIsThereAlone) {
  display_.moveMouse(150, 150);
  red_->waitForOutput("is lit");
  // The mouse is still within red's rectangle, but green lies on top there, so red must hear that
  // it has left.
  display_.moveMouse(250, 150);  // both are there
  red_->waitForOutput("is dark");
}

class Managed : public testing::Test {
protected:
  Managed() { display_.startManager(); }
  /// With the keys, as the manager knows it.
  Program open(const std::string& words) {
    Program program = Computer::own().start(words);
    display_.waitForActiveWindow();
    return program;
  }
  /// The manager may still have the keys, and swallow some.
  void expectToHear(Program& program) {
    const auto hasHeard = [&] { return program.output().find("hears a") != std::string::npos; };
    // A swallowed key never arrives, so it is typed again until one is heard, 500 times at most.
    for (int i = 0; i < 500 && !hasHeard(); ++i) display_.key("a");
    EXPECT_TRUE(hasHeard()) << program.output();
  }

  TestDisplay display_;
};

// It turns through the windows with them, and hears the release of Alt in the program's place.
TEST_F(Managed, ProgramsTakeNoLetterForOneWithAltAfterAltAndTab) {
  Program program = open("listens");
  display_.key("alt+Tab");
  // With Alt still held in the program's eyes, the letter would come as WM_SYSCHAR and `hear`
  // would print nothing.
  expectToHear(program);
}

TEST_F(Managed, WindowsOfOneSizeAreNotMaximised) {
  Program program = open("coloured FF0000 100");
  const auto isRed = [&](int x, int y) { return display_.colourAt(x, y) == "FF0000"; };
  // Opens the manager's window menu; the wait below sees it cover the red at (110, 190).
  display_.key("alt+space");
  while (isRed(110, 190)) Sleep(10);  // until the manager's menu lies there
  display_.key("x");                  // would be "Maximize"
  // Meant for the menu: a program that got Escape itself would close its window.
  display_.key("Escape");
  expectToHear(program);
  // Just inside the lower right corner, as before. The next point lies outside the upper left one
  // and would be red if the window had grown.
  EXPECT_TRUE(isRed(290, 190));
  EXPECT_FALSE(isRed(90, 90));
}

}  // namespace
