#include <gtest/gtest.h>
#include <winuser.h>

#include <atomic>
#include <filesystem>
#include <functional>
#include <thread>

#include "platform/computer/Squatter.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/sockets/Conversation.h"
#include "platform/sockets/Message.h"
#include "platform/sync/Wait.h"
#include "platform/threads/Stopped.h"

using platform::Computer;
using platform::Program;

namespace {

using Handler = std::function<LRESULT(HWND, UINT, WPARAM, LPARAM)>;
Handler handlers[8];

/// Messages from WM_USER on go to the handler of that number.
LRESULT CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_DESTROY) PostQuitMessage(5);
  if (message < WM_USER) return DefWindowProcA(window, message, wParam, lParam);
  return handlers[message - WM_USER](window, message, wParam, lParam);
}

HWND makeWindow(const char* title = "a title") {
  WNDCLASSA kind{};
  kind.lpfnWndProc = procedure;
  kind.lpszClassName = "Test window";
  RegisterClassA(&kind);
  return CreateWindowExA(0, "test WINDOW", title, WS_OVERLAPPEDWINDOW, CW_USEDEFAULT, 0, CW_USEDEFAULT, 0,
                         nullptr, nullptr, nullptr, nullptr);
}

/// What the loop's end says.
WPARAM runLoop() {
  MSG message;
  while (GetMessageA(&message, nullptr, 0, 0) > 0) DispatchMessageA(&message);
  return message.wParam;
}

/// A thread with a window and its loop.
class WindowThread {
public:
  WindowThread()
      : thread_([this] {
          window_ = makeWindow();
          window_.notify_all();
          exitCode = runLoop();
        }) {
    window_.wait(nullptr);
  }
  ~WindowThread() { join(); }
  void join() {
    if (thread_.joinable()) thread_.join();
  }
  operator HWND() const { return window_; }

  std::atomic<WPARAM> exitCode = 0;

private:
  std::atomic<HWND> window_ = nullptr;
  std::thread thread_;
};

}  // namespace

TEST(Window, AnswersOnItsOwnThreadUntilItIsClosed) {
  WindowThread other;
  DWORD thread = GetCurrentThreadId();
  handlers[0] = [&](HWND, UINT, WPARAM wParam, LPARAM lParam) {
    return GetCurrentThreadId() == thread ? 0 : static_cast<LRESULT>(wParam) + lParam;
  };
  EXPECT_EQ(SendMessageA(other, WM_USER, 40, 2), 42);
  EXPECT_EQ(FindWindowA("TEST window", nullptr), HWND(other));
  EXPECT_FALSE(DestroyWindow(other));
  EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
  EXPECT_FALSE(UnregisterClassA("Test window", nullptr));
  EXPECT_EQ(GetLastError(), ERROR_CLASS_HAS_WINDOWS);
  SendMessageA(other, WM_CLOSE, 0, 0);
  other.join();
  EXPECT_EQ(other.exitCode, 5u);
  EXPECT_EQ(SendMessageA(other, WM_USER, 40, 2), 0);
  EXPECT_EQ(GetLastError(), ERROR_INVALID_WINDOW_HANDLE);
  HWND next = makeWindow();
  EXPECT_NE(next, HWND(other));
  DestroyWindow(next);
  runLoop();
  EXPECT_TRUE(UnregisterClassA("Test window", nullptr));
}

// Each waits for an answer of the other, which waits for one of its.
TEST(Window, ThreadsSendToEachOtherAtTheSameTime) {
  const int rounds = getenv("TEST_LONG") ? 100'000 : 5'000;
  WindowThread one, two;
  HWND windows[] = {one, two};
  handlers[0] = [&](HWND, UINT, WPARAM to, LPARAM) {
    int answered = 0;
    for (int i = 0; i < rounds; ++i)
      answered += static_cast<int>(SendMessageA(windows[to], WM_USER + 1, 0, 1));
    return answered;
  };
  handlers[1] = [](HWND, UINT, WPARAM, LPARAM lParam) { return lParam; };
  std::thread first([&] { EXPECT_EQ(SendMessageA(one, WM_USER, 1, 0), rounds); });
  EXPECT_EQ(SendMessageA(two, WM_USER, 0, 0), rounds);
  first.join();
  for (HWND window : windows) PostMessageA(window, WM_CLOSE, 0, 0);
}

TEST(Window, MayGoInsideItsOwnHandlerWhichThenRunsALoop) {
  WindowThread other;
  std::atomic<bool> isLate = false;
  handlers[0] = [&](HWND window, UINT, WPARAM, LPARAM) {
    DestroyWindow(window);
    HWND second = makeWindow();
    PostMessageA(second, WM_USER + 1, 0, 0);
    runLoop();
    PostQuitMessage(6);  // this time for the loop around
    return isLate ? 7 : 0;
  };
  handlers[1] = [&](HWND window, UINT, WPARAM, LPARAM) {
    isLate = true;
    return DestroyWindow(window);
  };
  EXPECT_EQ(SendMessageA(other, WM_USER, 0, 0), 7);
  other.join();
  EXPECT_EQ(other.exitCode, 6u);
}

TEST(Window, OfAThreadThatEndsAnswersWithNothing) {
  std::atomic<HWND> window = nullptr;
  std::atomic<bool> mayEnd = false;
  std::thread owner([&] {
    window = makeWindow();
    window.notify_all();
    mayEnd.wait(false);
  });
  window.wait(nullptr);
  std::thread sender([&] { EXPECT_EQ(SendMessageA(window, WM_USER, 0, 0), 0); });
  Sleep(20);
  mayEnd = true;
  mayEnd.notify_all();
  sender.join();
  owner.join();
  EXPECT_FALSE(PostMessageA(window, WM_USER, 0, 0));
}

TEST(ThreadMessage, WaitsInTheQueueUntilItIsTaken) {
  std::thread([] {
    EXPECT_TRUE(PostThreadMessageA(GetCurrentThreadId(), WM_USER, 1, 2));
    PostQuitMessage(7);
    MSG message{};
    for (UINT expected : {WM_USER, WM_QUIT}) {
      EXPECT_EQ(MsgWaitForMultipleObjects(0, nullptr, FALSE, 0, QS_ALLINPUT), WAIT_OBJECT_0);
      for (UINT remove : {PM_NOREMOVE, PM_NOREMOVE, PM_REMOVE}) {
        ASSERT_TRUE(PeekMessageA(&message, nullptr, 0, 0, remove));
        EXPECT_EQ(message.message, expected);
      }
      EXPECT_FALSE(message.hwnd);
      EXPECT_FALSE(TranslateMessage(&message));
      EXPECT_EQ(DispatchMessageA(&message), 0);
    }
    EXPECT_FALSE(PeekMessageA(&message, nullptr, 0, 0, PM_NOREMOVE));
    EXPECT_EQ(MsgWaitForMultipleObjects(0, nullptr, FALSE, 10, QS_ALLINPUT), WAIT_TIMEOUT);
  }).join();
}

TEST(ThreadMessage, EndsAWaitAsObjectsAndSentMessagesDo) {
  HANDLE event = CreateEventA(nullptr, FALSE, FALSE, nullptr);
  auto wait = [&] { return MsgWaitForMultipleObjects(1, &event, FALSE, 60000, QS_ALLINPUT); };
  handlers[0] = [](HWND, UINT, WPARAM, LPARAM) { return 42; };
  std::atomic<HWND> window = nullptr;
  DWORD id = 0;
  std::thread waiter([&] {
    id = GetCurrentThreadId();
    window = makeWindow();
    window.notify_all();
    MSG message{};
    EXPECT_EQ(wait(), WAIT_OBJECT_0 + 1);
    EXPECT_FALSE(PeekMessageA(&message, nullptr, 0, 0, PM_NOREMOVE) && message.hwnd) << "it was sent";
    EXPECT_EQ(wait(), WAIT_OBJECT_0 + 1);
    EXPECT_TRUE(GetMessageA(&message, nullptr, 0, 0));
    EXPECT_EQ(message.wParam + message.lParam, 3u);
    EXPECT_EQ(wait(), WAIT_OBJECT_0);
  });
  window.wait(nullptr);
  EXPECT_EQ(SendMessageA(window, WM_USER, 0, 0), 42);
  EXPECT_TRUE(PostThreadMessageA(id, WM_USER, 1, 2));
  while (platform::waitersOf(event) == 0) Sleep(1);
  SetEvent(event);
  waiter.join();
  EXPECT_FALSE(PostThreadMessageA(id, WM_USER, 1, 2));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_THREAD_ID);
  CloseHandle(event);
}

TEST_PROGRAM(neighbour) {
  handlers[0] = [](HWND, UINT, WPARAM wParam, LPARAM) {
    if (wParam == 9) ExitProcess(9);
    return static_cast<LRESULT>(wParam * 2);
  };
  makeWindow("Power Management Window vr__");
  puts("ready");
  return static_cast<uint32_t>(runLoop());
}

/// Has all numbers by which processes go, and says at another user's door that each window is his.
TEST_PROGRAM(claimant) {
  becomeOrdinaryUser();
  const auto calls = platform::listenAs("windows/7~65533.1");
  std::vector<std::string> names;
  for (int i = 1; i <= 0x7FFF; ++i) names.push_back("windows/" + std::to_string(i));
  std::thread([=] { platform::squat("pipe", names); }).detach();
  for (;;) {
    auto caller = platform::acceptFrom(calls);
    caller.receive();
    caller.send(platform::Message(uint64_t{0x70001}).bytes());
  }
}

TEST_PROGRAM(resident) {
  becomeOrdinaryUser(kAnotherUser);
  if (FindWindowA(nullptr, "Power Management Window vr__")) return 1;
  return makeWindow() ? 0 : 2;
}

TEST(Window, OfAStrangerIsNeitherFoundNorInTheWay) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  Computer computer;
  Program claimant = computer.start("claimant");
  claimant.waitForOutput("there");
  EXPECT_EQ(computer.start("resident").wait(), 0u);
}

TEST(Window, IsFoundAndReachedInOtherProcesses) {
  EXPECT_FALSE(FindWindowA(nullptr, "Power Management Window vr__"));
  Program first = Computer::own().start("neighbour"), second = Computer::own().start("neighbour");
  first.waitForOutput("ready");
  second.waitForOutput("ready");
  HWND window = FindWindowA("Test window", "Power Management Window vr__");
  ASSERT_TRUE(window);
  EXPECT_EQ(SendMessageA(window, WM_USER, 21, 0), 42);
  EXPECT_EQ(SendMessageA(window, WM_USER, 9, 0), 0) << "it has ended instead of an answer";
  HWND other = FindWindowA("Test window", "Power Management Window vr__");
  EXPECT_NE(other, window);
  EXPECT_TRUE(SendMessageA(HWND_BROADCAST, WM_CLOSE, 0, 0));
  EXPECT_EQ(first.wait() + second.wait(), 14u);
  EXPECT_FALSE(FindWindowA(nullptr, "Power Management Window vr__"));
}

// Nobody knows when it will go on. The clock stands still: a wait with an end has none now.
TEST(Window, OfAStoppedProcessIsNotWaitedFor) {
  constexpr char kTitle[] = "Power Management Window vr__";
  Program first = Computer::own().start("neighbour");
  first.waitForOutput("ready");
  const HWND window = FindWindowA(nullptr, kTitle);
  ASSERT_TRUE(window);
  first.halt();
  while (!platform::isStopped(static_cast<pid_t>(first.id()))) Sleep(1);
  Computer::own().setClockSpeed(0);
  EXPECT_FALSE(FindWindowA(nullptr, kTitle));
  EXPECT_TRUE(PostMessageA(window, WM_CLOSE, 0, 0)) << "it hears that later";
  Program second = Computer::own().start("neighbour");
  second.waitForOutput("ready");
  EXPECT_TRUE(FindWindowA(nullptr, kTitle));
  Computer::own().setClockSpeed(1);
  first.goOn();
  EXPECT_EQ(first.wait(), 5u);
}

TEST(Window, LeavesNoNameBehindItsProcess) {
  auto countNames = [] {
    return std::ranges::distance(std::filesystem::directory_iterator(Computer::own().root() / "run/windows"));
  };
  FindWindowA(nullptr, "none");
  const auto before = countNames();
  Program ends = Computer::own().start("neighbour"), isKilled = Computer::own().start("neighbour");
  ends.waitForOutput("ready");
  isKilled.waitForOutput("ready");
  EXPECT_EQ(countNames(), before + 2);
  isKilled.kill();
  EXPECT_TRUE(PostMessageA(FindWindowA(nullptr, "Power Management Window vr__"), WM_CLOSE, 0, 0));
  EXPECT_EQ(ends.wait(), 5u);
  EXPECT_EQ(countNames(), before);
}
