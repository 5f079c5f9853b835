#include "ui/util/services/serveWindows.h"

#include <gtest/gtest.h>
#include <winuser.h>

namespace kiv {
namespace {

constexpr DWORD kLong = 30'000;

TEST(ServeWindows, WaitsForAnObjectAndKeepsWindowsAlive) {
  const HANDLE event = CreateEventA(nullptr, TRUE, FALSE, nullptr);
  // A timer's message is what sets the event.
  static HANDLE signalled;
  signalled = event;
  SetTimer(nullptr, 0, 10, [](HWND, UINT, UINT_PTR timer, DWORD) {
    KillTimer(nullptr, timer);
    SetEvent(signalled);
  });
  EXPECT_TRUE(serveWindows(kLong, event));
  EXPECT_EQ(WaitForSingleObject(event, 0), WAIT_OBJECT_0);
  CloseHandle(event);
}

TEST(ServeWindows, PassesTheEndOfTheProgramOn) {
  PostQuitMessage(7);
  EXPECT_FALSE(serveWindows(kLong));
  MSG message;
  EXPECT_FALSE(GetMessageA(&message, nullptr, 0, 0));
  EXPECT_EQ(message.wParam, 7u);
}

}  // namespace
}  // namespace kiv
