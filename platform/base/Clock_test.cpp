#include <gtest/gtest.h>
#include <sysinfoapi.h>
#include <windows.h>

#include <thread>

#include "platform/base/Clock.h"
#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"
#include "platform/sync/Wait.h"

using namespace std::chrono_literals;
using platform::Computer;

TEST_PROGRAM(showsTick) {
  printf("%u.", GetTickCount());
  return 0;
}

TEST(Clock, JumpEndsWaitsAndMovesTheDate) {
  setenv("TZ", "UTC", 1);  // nowhere else does each day have 24 hours
  Computer& computer = Computer::own();
  HANDLE event = CreateEventA(nullptr, TRUE, FALSE, nullptr);
  std::thread waiter([&] { EXPECT_EQ(WaitForSingleObject(event, 24 * 3600 * 1000), WAIT_TIMEOUT); });
  while (platform::waitersOf(event) == 0) std::this_thread::yield();

  SYSTEMTIME before, after;
  DWORD tick = GetTickCount();
  GetLocalTime(&before);
  computer.jumpClock(24h);
  GetLocalTime(&after);
  EXPECT_GE(GetTickCount() - tick, 24u * 3600 * 1000);
  EXPECT_NE(after.wDay, before.wDay);
  EXPECT_NE(after.wDayOfWeek, before.wDayOfWeek);
  waiter.join();
  CloseHandle(event);
}

TEST(Clock, NobodyWaitsForNothingWhenItIsSetBeforeTheStart) {
  Computer::own().jumpClock(-24h * 365);
  EXPECT_TRUE(platform::Deadline(0).passed());
}

TEST(Clock, GreenwichHasAnotherTime) {
  setenv("TZ", "EST5", 1);
  SYSTEMTIME here, greenwich;
  GetLocalTime(&here);
  GetSystemTime(&greenwich);
  int minutes = (greenwich.wHour - here.wHour) * 60 + greenwich.wMinute - here.wMinute;
  EXPECT_LE((minutes + 24 * 60) % (24 * 60) - 5 * 60, 1);
  EXPECT_GE((minutes + 24 * 60) % (24 * 60) - 5 * 60, 0);
}

TEST(Clock, TickWrapsDuringAWait) {
  Computer& computer = Computer::own();
  computer.setClockSpeed(0);
  computer.jumpClock(std::chrono::milliseconds(0xFFFFFFFF - GetTickCount()));
  DWORD before = GetTickCount();
  EXPECT_EQ(before, 0xFFFFFFFF);
  computer.setClockSpeed(1);
  Sleep(100);
  EXPECT_LT(GetTickCount(), before);
  EXPECT_GE(GetTickCount() - before, 100u);
}

TEST(Clock, RunsFastOrNotAtAllForEveryProcess) {
  Computer& computer = Computer::own();
  computer.setClockSpeed(3600);
  auto start = std::chrono::steady_clock::now();
  Sleep(10 * 60 * 1000);
  EXPECT_LT(std::chrono::steady_clock::now() - start, 5min);

  computer.setClockSpeed(0);
  DWORD tick = GetTickCount();
  auto other = computer.start("showsTick");
  EXPECT_EQ(other.wait(), 0u);
  EXPECT_EQ(other.output(), std::to_string(tick) + ".");
  EXPECT_EQ(GetTickCount(), tick);
  computer.setClockSpeed(1);
}
