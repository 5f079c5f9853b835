// Windows on displays of all sizes, with a window manager and without.

#include <gtest/gtest.h>
#include <wingdi.h>
#include <winuser.h>

#include <chrono>
#include <cstdlib>
#include <memory>
#include <thread>

#include "platform/computer/Desk.h"
#include "platform/computer/TestDisplay.h"
#include "platform/computer/TestProgram.h"

namespace {

using platform::Computer;
using platform::Desk;
using platform::DeskWindow;
using platform::Program;
using platform::TestDisplay;

// A click opens a box with OK, a character one with Yes and No, which cannot be cancelled. The
// tests tell the two by their titles.
LRESULT CALLBACK wander(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_LBUTTONUP) MessageBoxA(window, "Here I am", "Question", MB_OK);
  if (message == WM_CHAR) MessageBoxA(window, "Shall I stay?", "Choice", MB_YESNO);
  if (message == WM_DESTROY) PostQuitMessage(0);
  return DefWindowProcA(window, message, wParam, lParam);
}

/// Left, top, width and height of its window. It says how large the screen is.
TEST_PROGRAM(wanders) {
  // Tests wait for this line to learn which size the program believes in.
  printf("%d x %d\n", GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN));
  WNDCLASSA kind{};
  kind.lpfnWndProc = wander;
  // A system colour is given as its index plus one. It fills the window with the D4D0C8 that the
  // tests look for.
  kind.hbrBackground = reinterpret_cast<HBRUSH>(COLOR_BTNFACE + 1);
  kind.lpszClassName = "Wanderer";
  RegisterClassA(&kind);
  const auto number = [&](size_t i) { return std::stoi(words.at(i)); };
  CreateWindowExA(0, "Wanderer", "Wanderer", WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_MINIMIZEBOX | WS_VISIBLE,
                  number(1), number(2), number(3), number(4), nullptr, nullptr, nullptr, nullptr);
  // Ends on WM_QUIT, which gives 0, and on an error, which gives -1.
  for (MSG message; GetMessageA(&message, nullptr, 0, 0) > 0;)
    TranslateMessage(&message), DispatchMessageA(&message);
  return 0;
}

struct Size {
  int width, height;
  std::string text(const char* between) const {
    return std::to_string(width) + between + std::to_string(height);
  }
};

// Runs its tests on displays of three sizes, each with and without a window manager. open() starts
// the program and waits until it is painted, and expectAt() waits for a move to arrive, since both
// happen in other processes.
class Displays : public testing::TestWithParam<std::tuple<Size, bool>> {
protected:
  // What stays on the screen of a window dragged over the edge: 22 pixels of its height at the
  // bottom, 108 of its width at the right.
  static constexpr int kCaption = 22, kPiece = 108;

  Displays() {
    if (std::get<bool>(GetParam())) display_.startManager();
  }
  /// Once it can be seen.
  Program open(const std::string& words) {
    Program program = Computer::own().start("wanders " + words);
    const auto window = desk_.window("Wanderer");
    // Looks 100 pixels into the window, so it must be larger than that and uncovered there.
    desk_.until([&] { return display_.colourAt(window.left() + 100, window.top() + 100) == "D4D0C8"; });
    return program;
  }
  /// Waits until it stands there.
  void expectAt(const DeskWindow& window, int left, int top) {
    desk_.until([&] { return window.left() == left && window.top() == top; });
  }

  // Must stand before display_, which is made from it: 1280 and 1024 become "1280x1024x24". The
  // display in turn is there before the desk.
  const Size size_ = std::get<Size>(GetParam());
  TestDisplay display_{size_.text("x") + "x24"};
  Desk desk_;
};

TEST_P(Displays, AreUsedToTheirEdgesAndNoFurther) {
  // A colour that the window does not have, so that bare background can be told from it.
  display_.paintBackground(0x123456);
  Program program = open("100 100 300 200");
  program.waitForOutput(size_.text(" x "));
  auto window = desk_.window("Wanderer");
  expectAt(window, 100, 100);
  const auto [width, height] = size_;
  // Takes the caption 100 pixels from the window's left. Unhindered, the window would end at width
  // + 100, wholly outside.
  display_.drag(200, 110, width, 0);
  expectAt(window, width - kPiece, 100);
  desk_.until([&] { return display_.colourAt(width - 10, 200) == "D4D0C8"; });
  display_.drag(width - 50, 110, 0, height);
  expectAt(window, width - kPiece, height - kCaption);
  // Only the caption is left in view here, so any colour but the background's will do.
  desk_.until([&] { return display_.colourAt(width - 80, height - 10) != "123456"; });
  // What can be seen is enough to bring it back.
  display_.drag(width - 50, height - 10, 60 - width, 15 - height);
  // The pointer held the window 58 pixels from its left and 12 from its top, and stops at (10, 5).
  // That makes the left 10 - 58 = -48, which is allowed, while the top would be -7 and is held at
  // 0.
  expectAt(window, 10 - (kPiece - 50), 0);
  window.close();
  EXPECT_EQ(program.wait(), 0u);
}

TEST_P(Displays, ShowWindowsWholeWhenTheyOpen) {
  const auto [width, height] = size_;
  const struct {
    const char* words;
    // On 800 x 600 the second window is pushed back to (500, 400). The third is wider than the
    // widest display and begins at the left edge.
    int left, top;
  } kCases[] = {{"wanders -50 -50 300 200", 0, 0},
                {"wanders 5000 5000 300 200", width - 300, height - 200},
                {"wanders 50 50 2500 200", 0, 50}};
  for (const auto& [words, left, top] : kCases) {
    Program program = Computer::own().start(words);
    auto window = desk_.window("Wanderer");
    // Compared at once, without waiting: the place must be right as soon as the window is found.
    EXPECT_EQ(window.left(), left) << words;
    EXPECT_EQ(window.top(), top) << words;
  }
}

TEST_P(Displays, KeepPanelsFree) {
  const auto [width, height] = size_;
  // Leaves 30 pixels to a panel above and 40 to one below: on 800 x 600, windows have the rows
  // from 30 to 560.
  display_.setFreeArea({0, 30, static_cast<uint32_t>(width), static_cast<uint32_t>(height) - 70});
  Program program = open("100 0 300 200");
  auto window = desk_.window("Wanderer");
  EXPECT_EQ(window.top(), 30);
  display_.drag(200, 40, 0, height);
  // The caption must stay above the lower panel: 600 - 40 - 22 = 538.
  expectAt(window, 100, height - 40 - kCaption);
  display_.drag(200, height - 50, 0, -height);
  expectAt(window, 100, 30);
  display_.clickAt(100 + 300 - 30, 40);  // minimises it
  // Minimised, it stands at the lower left of the free area, 24 pixels high: at 536 on 800 x 600.
  expectAt(window, 0, height - 40 - 24);
}

// The screen does not go with it: its edges are the display's.
TEST_P(Displays, LetManagersMoveWindows) {
  const auto [width, height] = size_;
  Program program = open("100 100 300 200");
  auto window = desk_.window("Wanderer");
  display_.moveWindow("Wanderer", 250, 300);
  expectAt(window, 250, 300);
  // This point is inside the window only at its new place, 50 pixels from its left and 100 from
  // its top.
  display_.clickAt(300, 400);
  auto question = desk_.window("Question");
  // Centred on the display, not on the window that was moved. The tolerance of 1 covers halves
  // that are rounded.
  EXPECT_NEAR(question.left() + question.area().width / 2, width / 2, 1);
  EXPECT_NEAR(question.top() + question.area().height / 2, height / 2, 1);
  question.click("OK");
  display_.drag(300, 310, 0, -height);
  expectAt(window, 250, 0);
}

INSTANTIATE_TEST_SUITE_P(, Displays,
                         testing::Combine(testing::Values(Size{800, 600}, Size{1280, 1024}, Size{1920, 1080}),
                                          testing::Bool()),
                         [](const auto& info) {
                           // Gives names such as 800x600Managed and 1280x1024Bare.
                           return std::get<Size>(info.param).text("x") +
                                  (std::get<bool>(info.param) ? "Managed" : "Bare");
                         });

TEST(Monitors, EachHasWholeDialogs) {
  TestDisplay display("2000x600x24");
  // Side by side they fill the 2000 pixels. The program must report the first one's width, 900, as
  // the screen's.
  display.setMonitors({900, 1100});
  Desk desk;
  Program program = Computer::own().start("wanders 100 100 300 200");
  program.waitForOutput("900 x 600");
  auto window = desk.window("Wanderer");
  desk.until([&] { return display.colourAt(200, 200) == "D4D0C8"; });
  const auto middleOfQuestion = [&](int x) {
    display.clickAt(x, 250);
    auto question = desk.window("Question");
    const int middle = question.left() + question.area().width / 2;
    // Closed before returning, so that the next click reaches the window again.
    question.click("OK");
    return middle;
  };
  EXPECT_NEAR(middleOfQuestion(200), 450, 1);
  display.drag(200, 110, 1000, 0);
  desk.until([&] { return window.left() == 1100; });
  // The window now spans 1100 to 1400, on the second monitor, whose middle is 900 + 1100 / 2 =
  // 1450.
  EXPECT_NEAR(middleOfQuestion(1200), 900 + 550, 1);
}

/// Gives windows their size at once, and their place half a second later. Until the display ends.
void manageSlowly(xcb_connection_t* display) {
  // Waiting gives null once the connection is broken, which ends the loop. Events come from
  // malloc, hence free.
  while (std::unique_ptr<xcb_generic_event_t, decltype(&std::free)> event{xcb_wait_for_event(display),
                                                                          std::free}) {
    if (event->response_type == XCB_MAP_REQUEST)
      xcb_map_window(display, reinterpret_cast<xcb_map_request_event_t&>(*event).window);
    // Just a view of the bytes: its fields mean something only after the type has been checked,
    // which the condition below does first.
    const auto& wish = reinterpret_cast<xcb_configure_request_event_t&>(*event);
    if (event->response_type == XCB_CONFIGURE_REQUEST && wish.value_mask & XCB_CONFIG_WINDOW_X) {
      const uint32_t size[] = {wish.width, wish.height},
                     place[] = {static_cast<uint32_t>(wish.x), static_cast<uint32_t>(wish.y)};
      xcb_configure_window(display, wish.window, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, size);
      // Sends the size off before the pause; otherwise it would sit in the buffer and arrive
      // together with the place.
      xcb_flush(display);
      std::this_thread::sleep_for(std::chrono::milliseconds(500));
      xcb_configure_window(display, wish.window, XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y, place);
    }
    xcb_flush(display);
  }
  xcb_disconnect(display);
}

// Else what lies near the edge would stay half outside of the screen.
TEST(Monitors, GiveABusyManagerTimeToPlaceWindows) {
  // Declared before the display and so destroyed after it: the thread ends when the display does,
  // and joining it earlier would wait forever.
  std::jthread manager;
  TestDisplay display("800x600x24");
  xcb_connection_t* connection = xcb_connect(nullptr, nullptr);
  // Lets this connection decide on mapping and placing windows. The server grants it to one client
  // at a time, so the request is checked before the thread starts.
  const uint32_t kManages = XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT;
  const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(connection)).data->root;
  const auto change = xcb_change_window_attributes_checked(connection, root, XCB_CW_EVENT_MASK, &kManages);
  ASSERT_EQ(xcb_request_check(connection, change), nullptr);
  manager = std::jthread(manageSlowly, connection);
  Desk desk;
  Program program = Computer::own().start("wanders 500 400 300 200");
  const auto isSeenAt = [&](int x, int y) { return display.colourAt(x, y) == "D4D0C8"; };
  desk.until([&] { return isSeenAt(600, 500); });
  display.clickAt(600, 500);
  const auto question = desk.window("Question"), window = desk.window("Wanderer");
  // The second point lies 10 pixels from the window's lower right corner, (800, 600), so it has
  // the window's colour only if that stands whole on the screen.
  desk.until([&] { return isSeenAt(question.left() + 5, question.top() + 40) && isSeenAt(790, 590); });
  EXPECT_EQ(window.left(), 500);
  EXPECT_EQ(window.top(), 400);
}

TEST(Monitors, MayHaveOtherColours) {
  // With 16 bits red has 5 of them: 212 becomes 26 of 31, which reads back as 214, or D6. Ten bits
  // for each colour lose nothing.
  const std::pair<const char*, const char*> kDepths[] = {{"800x600x16", "D6D2CE"}, {"800x600x30", "D4D0C8"}};
  for (const auto& [size, face] : kDepths) {
    TestDisplay display(size);
    Desk desk;
    // The width is odd on purpose of the check: at two bytes a pixel a row takes 602 bytes, no
    // multiple of four.
    Program program = Computer::own().start("wanders 100 100 301 200");
    desk.window("Wanderer");
    desk.until([&] { return display.colourAt(200, 200) == face; });
  }
}

// Nobody is left who could close them.
TEST_P(Displays, CloseTheirWindowsWhenTheyEnd) {
  Program asking = open("100 100 300 200");
  desk_.window("Wanderer").key("a");
  desk_.window("Choice");  // it has no way out, and gets its default answer
  // Started right before the end, so it may or may not have reached the display. Either way it
  // must finish with 0.
  Program program = Computer::own().start("wanders 100 100 300 200");
  display_.end();
  EXPECT_EQ(asking.wait(), 0u);
  EXPECT_EQ(program.wait(), 0u) << "it may have come too late for the display";
}

}  // namespace
