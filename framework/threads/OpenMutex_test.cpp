#include "framework/threads/OpenMutex.h"

#include <gtest/gtest.h>

#include "platform/computer/TestProgram.h"

namespace kiv {
namespace {

using platform::Computer;
using platform::Program;

constexpr char kName[] = "QNLOG_vr__.log";

TEST_PROGRAM(keeper) {
  Mutex mutex(false, kName, true);
  mutex.acquire(INFINITE);
  puts("keeps");
  Sleep(INFINITE);
  return 0;
}

/// Another module of this process has a mutex object of its own: the sibling.
TEST(OpenMutex, IsWaitedForOnceInAProcess) {
  Program keeper = Computer::own().start("keeper");
  keeper.waitForOutput("keeps");
  OpenMutex mutex(kName, 50), sibling(kName, 50);
  EXPECT_TRUE(OpenLock(mutex).hasGivenUp());
  for (OpenMutex* each : {&mutex, &sibling, &mutex}) {
    OpenLock lock(*each);
    EXPECT_FALSE(lock.isLocked());
    EXPECT_FALSE(lock.hasGivenUp()) << "it has waited again";
  }
  keeper.kill();
  for (OpenMutex* each : {&sibling, &mutex}) EXPECT_TRUE(OpenLock(*each).isLocked());
}

TEST(OpenMutex, IsWaitedForAgainAfterAPause) {
  Program keeper = Computer::own().start("keeper");
  keeper.waitForOutput("keeps");
  OpenMutex mutex(kName, 50, 60000);
  for (bool isFirst : {true, false, true}) {
    if (isFirst) Computer::own().jumpClock(std::chrono::seconds(61));
    EXPECT_EQ(OpenLock(mutex).hasGivenUp(), isFirst);
  }
}

}  // namespace
}  // namespace kiv
