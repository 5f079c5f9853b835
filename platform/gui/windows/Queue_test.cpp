#include <thread>

#include "platform/gui/windows/WindowFixture.h"

using namespace platform;

TEST_F(Windows, TakeMessagesInTheOrderOfTheirKinds) {
  HWND window = open(100, 100);
  rest();
  SetFocus(window);
  std::thread sender;
  std::vector<UINT> handled;
  on(window, WM_USER + 1, [&](HWND, WPARAM, LPARAM) { return handled.push_back(WM_USER + 1), 0; });
  on(window, WM_USER + 2, [&](HWND, WPARAM, LPARAM) {
    PostMessageA(window, WM_USER, 0, 0);
    InvalidateRect(window, nullptr, TRUE);
    SetTimer(window, 1, 10, nullptr);
    Sleep(20);
    key('A', 'a');
    sender = std::thread([=] { SendMessageA(window, WM_USER + 1, 0, 0); });
    EXPECT_EQ(MsgWaitForMultipleObjects(0, nullptr, FALSE, INFINITE, QS_SENDMESSAGE), WAIT_OBJECT_0);
    EXPECT_TRUE(handled.empty());
    return 0;
  });
  SendMessageA(window, WM_USER + 2, 0, 0);
  while (handled.empty() || handled.back() != WM_TIMER) {
    MSG message;
    ASSERT_TRUE(GetMessageA(&message, nullptr, 0, 0));
    handled.push_back(message.message);
    if (message.message == WM_CHAR) {
      EXPECT_EQ(message.wParam, WPARAM{'a'});
    }
    TranslateMessage(&message);
    DispatchMessageA(&message);
  }
  sender.join();
  EXPECT_EQ(handled,
            (std::vector<UINT>{WM_USER + 1, WM_USER, WM_KEYDOWN, WM_CHAR, WM_KEYUP, WM_PAINT, WM_TIMER}));
  KillTimer(window, 1);
}

// Who waits for a worker serves only what is sent, although a posted message lies there.
TEST_F(Windows, WaitForChosenKindsOfMessages) {
  HWND window = open(100, 100);
  rest();
  PostMessageA(window, WM_USER, 0, 0);
  auto wait = [](DWORD kinds) { return MsgWaitForMultipleObjects(0, nullptr, FALSE, 0, kinds); };
  EXPECT_EQ(wait(QS_SENDMESSAGE), WAIT_TIMEOUT);
  EXPECT_EQ(wait(QS_INPUT | QS_PAINT), WAIT_TIMEOUT);
  EXPECT_EQ(wait(QS_POSTMESSAGE), WAIT_OBJECT_0);
  InvalidateRect(window, nullptr, FALSE);
  EXPECT_EQ(wait(QS_PAINT), WAIT_OBJECT_0);
}

TEST_F(Windows, GiveOnlyTheMessagesThatAreAskedFor) {
  HWND one = open(100, 100);
  HWND child = add(0, 0, 10, 10), other = open(100, 100);
  rest();
  MSG message{};
  PostMessageA(other, WM_USER, 0, 0);
  PostMessageA(child, WM_USER + 1, 0, 0);
  ASSERT_TRUE(PeekMessageA(&message, one, 0, 0, PM_REMOVE));
  EXPECT_EQ(message.hwnd, child);
  EXPECT_FALSE(PeekMessageA(&message, one, 0, 0, PM_REMOVE));
  EXPECT_FALSE(PeekMessageA(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_REMOVE));
  SetTimer(one, 7, 10, nullptr);
  ASSERT_TRUE(GetMessageA(&message, one, 0, 0)) << "it does not spin on what it does not want";
  EXPECT_EQ(message.message, UINT{WM_TIMER});
  ASSERT_TRUE(PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE));
  EXPECT_EQ(message.hwnd, other);
}

static int ticks = 0;
static void CALLBACK tick(HWND, UINT, UINT_PTR, DWORD) {
  ++ticks;
}

TEST_F(Windows, HaveTimersThatComeOnceHoweverLate) {
  HWND window = open(100, 100);
  std::vector<WPARAM> ids;
  note(window, WM_TIMER, [&](WPARAM id, LPARAM) { ids.push_back(id); });
  SetTimer(window, 1, 10000, nullptr);
  SetTimer(window, 1, 10, nullptr);  // set anew
  SetTimer(window, 2, 10, nullptr);
  UINT_PTR own = SetTimer(nullptr, 0, 10, tick);
  Sleep(50);
  KillTimer(window, 2);
  ticks = 0;
  rest();
  EXPECT_EQ(ids, (std::vector<WPARAM>{1}));
  EXPECT_EQ(ticks, 1);
  EXPECT_TRUE(KillTimer(nullptr, own));
  EXPECT_FALSE(KillTimer(nullptr, own));
}
