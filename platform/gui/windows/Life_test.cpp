/*
 * Tests how windows begin and end: the order of their last messages, refused creation, classes
 * under a new name, destruction inside a handler, and use by other threads and another process.
 * The tests of the Windows fixture open real windows and record what reaches them through note and
 * on. The listener program is the other process: the last test starts it, sends it messages and
 * closes its window.
 */
#include <atomic>
#include <thread>

#include "platform/computer/TestProgram.h"
#include "platform/gui/windows/WindowFixture.h"

using namespace platform;

TEST_F(Windows, EndWithTheirOwnedOnesTheirChildrenAndALastMessage) {
  HWND owner = open(100, 100);
  HWND child = add(0, 0, 10, 10), owned = open(50, 50, WS_POPUP | WS_VISIBLE, owner);
  std::string order;
  for (auto [window, name] : {std::pair(owner, 'O'), {child, 'c'}, {owned, 'w'}}) {
    note(window, WM_DESTROY, [&order, child, name = name](WPARAM, LPARAM) {
      order += name;
      // Shows whether the child still exists when its parent hears WM_DESTROY.
      if (name == 'O') order += IsWindow(child) ? '+' : '-';
    });
    note(window, WM_NCDESTROY, [&order, name = name](WPARAM, LPARAM) { order += {name, '.'}; });
  }
  DestroyWindow(owner);
  // The owned window ends completely first ("ww."). Then the owner hears WM_DESTROY with its child
  // still there ("O+"), the child ends ("cc."), and the owner's WM_NCDESTROY comes last ("O.").
  EXPECT_EQ(order, "ww.O+cc.O.");
  EXPECT_FALSE(IsWindow(child));
}

TEST_F(Windows, AreNotMadeWhenTheySayNo) {
  WNDCLASSA kind{};
  kind.lpszClassName = "Refuses";
  kind.lpfnWndProc = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
    // An answer of -1 to WM_CREATE refuses the window, so CreateWindowExA must return null.
    return message == WM_CREATE ? -1 : DefWindowProcA(window, message, wParam, lParam);
  };
  RegisterClassA(&kind);
  EXPECT_FALSE(CreateWindowExA(0, "Refuses", "", WS_POPUP, 0, 0, 1, 1, nullptr, nullptr, nullptr, nullptr));
  EXPECT_TRUE(UnregisterClassA("Refuses", nullptr)) << "nothing of it is left";
}

TEST_F(Windows, CanBeOfAKindThatIsAnotherUnderANewName) {
  WNDCLASSA kind{};
  ASSERT_TRUE(GetClassInfoA(nullptr, "#32770", &kind));
  kind.lpszClassName = "Installation";
  ASSERT_TRUE(RegisterClassA(&kind));
  HWND window =
      CreateWindowExA(0, "INSTALLATION", "", WS_POPUP, 0, 0, 9, 9, nullptr, nullptr, nullptr, nullptr);
  char name[32];
  GetClassNameA(window, name, sizeof name);
  EXPECT_STREQ(name, "Installation");
  EXPECT_EQ(FindWindowA("installation", nullptr), window);
  // Fails as long as a window of the class exists.
  EXPECT_FALSE(UnregisterClassA("Installation", nullptr));
  DestroyWindow(window);
  EXPECT_TRUE(UnregisterClassA("Installation", nullptr));
}

// Menus destroy their window and then run a modal dialog from the same handler.
TEST_F(Windows, MayGoInAHandlerThatRunsADialogAfterwards) {
  HWND owner = open(400, 400);
  HWND field = add(0, 0, 10, 10);
  SetFocus(field);
  HWND menu = open(50, 50, WS_POPUP | WS_VISIBLE, owner);
  HWND item = add(0, 0, 50, 17);
  int late = 0;
  on(menu, WM_TIMER, [&](HWND, WPARAM, LPARAM) { return ++late; });
  note(item, WM_LBUTTONDOWN, [&](WPARAM, LPARAM) {
    // A running timer and a message already posted are both left behind; neither may reach the
    // menu once it is destroyed.
    SetTimer(menu, 1, 10, nullptr);
    PostMessageA(menu, WM_TIMER, 0, 0);
    DestroyWindow(menu);
    HWND dialog = open(100, 100, WS_POPUP | WS_VISIBLE, owner);
    EnableWindow(owner, FALSE);
    // Longer than the timer's 10 ms, so that it would have fired by now.
    Sleep(20);
    rest();
    EXPECT_EQ(GetActiveWindow(), dialog);
    // The owner is enabled before the dialog goes, so that it can become active again.
    EnableWindow(owner, TRUE);
    DestroyWindow(dialog);
  });
  press(item, 5, 5);
  EXPECT_EQ(late, 0);
  EXPECT_EQ(GetActiveWindow(), owner);
  EXPECT_EQ(GetFocus(), field);
}

// Three threads work on the same windows at once: one sends messages, one changes the menu, title
// and painting, and one feeds mouse input.
TEST_F(Windows, AreDrivenByWorkersWhileTheyWaitForThem) {
  const int rounds = getenv("TEST_LONG") ? 20'000 : 1000;
  HWND window = open(200, 100, WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_VISIBLE);
  HWND bar = add(0, 0, 100, 10);
  int steps = 0, clicks = 0;
  on(bar, WM_USER, [&](HWND, WPARAM, LPARAM) {
    InvalidateRect(bar, nullptr, TRUE);
    return ++steps;
  });
  note(window, WM_LBUTTONDOWN, [&](WPARAM, LPARAM) { ++clicks; });
  rest();
  HANDLE done[] = {CreateEventA(nullptr, TRUE, FALSE, nullptr), CreateEventA(nullptr, TRUE, FALSE, nullptr)};
  std::thread stepper([&] {
    for (int i = 0; i < rounds; ++i) SendMessageA(bar, WM_USER, 0, 0);
    SetEvent(done[0]);
  });
  std::thread greyer([&] {
    for (int i = 0; i < rounds; ++i) {
      EnableMenuItem(GetSystemMenu(window, FALSE), SC_CLOSE, i % 2 ? MF_ENABLED : MF_GRAYED);
      InvalidateRect(window, nullptr, i % 2);
      SetWindowTextA(window, i % 2 ? "Working" : "Still working");
    }
    SetEvent(done[1]);
  });
  std::thread person([&] {
    for (int i = 0; i < rounds; ++i) {
      // Even rounds press and odd ones release, so 1000 rounds make 500 clicks.
      screen::Input input{i % 2 ? screen::Input::kRelease : screen::Input::kPress};
      input.point = {150, 180};
      input.key = VK_LBUTTON;
      // Presses lie 2000 ms apart, beyond the time for a double click, so each one arrives as
      // WM_LBUTTONDOWN.
      input.time = static_cast<uint32_t>(i) * 1000;
      screen::takeInput(input);
      screen::shownWindows();
    }
  });
  // Each other result means that something is in the queue. Without rest() the stepper's
  // SendMessageA would not get its answer.
  for (HANDLE each : done)
    while (MsgWaitForMultipleObjects(1, &each, FALSE, INFINITE, QS_ALLINPUT) != WAIT_OBJECT_0) rest();
  for (auto* thread : {&stepper, &greyer, &person}) thread->join();
  // Takes the input that is still queued after the threads have ended, before the clicks are
  // counted.
  rest();
  EXPECT_EQ(steps, rounds);
  EXPECT_EQ(clicks, rounds / 2);
  for (HANDLE each : done) CloseHandle(each);
}

TEST_PROGRAM(listener) {
  WNDCLASSA kind{};
  kind.lpszClassName = "Listener";
  kind.lpfnWndProc = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
    if (message == WM_USER) return 42;
    if (message == WM_DESTROY) PostQuitMessage(7);
    return DefWindowProcA(window, message, wParam, lParam);
  };
  RegisterClassA(&kind);
  CreateWindowExA(0, "Listener", "", WS_POPUP, 0, 0, 1, 1, nullptr, nullptr, nullptr, nullptr);
  // Printed only once the window exists, since the test looks for it right after this line.
  puts("ready");
  MSG message;
  while (GetMessageA(&message, nullptr, 0, 0) > 0) DispatchMessageA(&message);
  return static_cast<uint32_t>(message.wParam);
}

TEST(WindowOfAnotherProcess, TakesNoAddresses) {
  Program other = Computer::own().start("listener");
  other.waitForOutput("ready");
  HWND window = FindWindowA("Listener", nullptr);
  // The lParam of these messages is an address, which means nothing in another process, so they
  // must answer 0 and not arrive.
  for (UINT message : {WM_SETTEXT, WM_GETTEXT, WM_WINDOWPOSCHANGED, WM_HELP})
    EXPECT_EQ(SendMessageA(window, message, 100, 1), 0);
  EXPECT_FALSE(PostMessageA(window, WM_NOTIFY, 0, 1));
  EXPECT_EQ(SendMessageA(window, WM_USER, 0, 0), 42);
  PostMessageA(window, WM_CLOSE, 0, 0);
  // WM_CLOSE leads to WM_DESTROY, whose exit code 7 travels through WM_QUIT to the end of the
  // program.
  EXPECT_EQ(other.wait(), 7u);
}
