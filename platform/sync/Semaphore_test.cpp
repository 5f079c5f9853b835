/*
 * Checks the limits of a semaphore's count with and without a name, then how many processes a
 * release lets in. The guest program waits once and ends, so the number of programs still running
 * shows how many places were given out.
 */
#include <gtest/gtest.h>
#include <windows.h>

#include <vector>

#include "platform/computer/TestProgram.h"

using platform::Computer;
using platform::Program;

namespace {

constexpr char kName[] = "vr__ places";

}  // namespace

TEST(Semaphore, CountsUpToItsMaximum) {
  for (const char* name : {static_cast<const char*>(nullptr), kName}) {
    HANDLE semaphore = CreateSemaphoreA(nullptr, 1, 3, name);
    LONG before = -1;
    EXPECT_FALSE(ReleaseSemaphore(semaphore, 3, &before));
    EXPECT_EQ(GetLastError(), ERROR_TOO_MANY_POSTS);
    // A refused release leaves the caller's variable and the count alone.
    EXPECT_EQ(before, -1);
    // 1 + 2 reaches the maximum of 3, so three waits succeed below and the fourth times out.
    EXPECT_TRUE(ReleaseSemaphore(semaphore, 2, &before));
    EXPECT_EQ(before, 1);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(WaitForSingleObject(semaphore, 0), WAIT_OBJECT_0);
    EXPECT_EQ(WaitForSingleObject(semaphore, 0), WAIT_TIMEOUT);
    CloseHandle(semaphore);
  }
  EXPECT_FALSE(CreateSemaphoreA(nullptr, 2, 1, nullptr));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_PARAMETER);
}

TEST_PROGRAM(guest) {
  // The test made it with 0 places, so the 9 asked for here must not count.
  HANDLE places = CreateSemaphoreA(nullptr, 9, 9, kName);
  puts("waits");
  return WaitForSingleObject(places, INFINITE);
}

TEST(Semaphore, LetsInAsManyProcessesAsItIsReleased) {
  HANDLE places = CreateSemaphoreA(nullptr, 0, 9, kName);
  std::vector<Program> guests;
  for (int i = 0; i < 4; ++i) guests.push_back(Computer::own().start("guest"));
  for (auto& guest : guests) guest.waitForOutput("waits");
  guests[0].kill();
  EXPECT_TRUE(ReleaseSemaphore(places, 2, nullptr));
  auto running = [&] { return std::ranges::count_if(guests, &Program::isRunning); };
  while (running() > 1) Sleep(1);
  // Gives a third guest, wrongly let in, time to end and be noticed.
  Sleep(20);
  EXPECT_EQ(running(), 1);
  EXPECT_TRUE(ReleaseSemaphore(places, 1, nullptr));
  while (running() > 0) Sleep(1);
  CloseHandle(places);
}
