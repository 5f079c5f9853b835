#include "framework/threads/Mutex.h"

#include <gtest/gtest.h>

#include <deque>

#include "framework/base/Exception.h"
#include "framework/threads/MutexLock.h"
#include "framework/threads/Thread.h"

namespace kiv {
namespace {

void onAnotherThread(std::function<void()> work) {
  Thread([&](ThreadRun&) -> DWORD { return guard(work); }).startAndWait();
}

TEST(Mutex, IsFreedByOneReleaseOfItsOwner) {
  Mutex mutex(false);
  EXPECT_FALSE(mutex.acquire(0)) << "no time, no mutex";
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(mutex.acquire(INFINITE));
  onAnotherThread([&] {
    mutex.release();
    EXPECT_FALSE(mutex.acquire(1));
  });
  mutex.release();
  onAnotherThread([&] { EXPECT_TRUE(MutexLock(mutex, 0).isLocked()); });
  EXPECT_TRUE(mutex.acquire(INFINITE));
}

TEST(Mutex, PassesOnFromAnOwnerThatHasEnded) {
  Mutex mutex(false, "log");
  onAnotherThread([&] { EXPECT_TRUE(mutex.acquire(INFINITE)); });
  onAnotherThread([&] {
    EXPECT_TRUE(mutex.acquire(INFINITE));
    EXPECT_NO_THROW(mutex.release());
  });
  onAnotherThread([&] { EXPECT_TRUE(mutex.acquire(1)); });
}

// Between two threads of a process the record of the owner changes hands with the mutex itself.
TEST(Mutex, GoesFromThreadToThread) {
  Mutex mutex(false, "log");
  int guarded = 0;
  std::deque<Thread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([&](ThreadRun&) -> DWORD {
      return guard([&] {
        for (int n = 0; n < 5000; ++n) {
          mutex.acquire(INFINITE);
          mutex.acquire(INFINITE);
          ++guarded;
          mutex.release();
        }
      });
    });
    threads.back().start();
  }
  for (Thread& thread : threads) {
    DWORD failure = ERROR_INTERNAL_ERROR;
    EXPECT_TRUE(thread.join(INFINITE) && thread.getExitCode(failure));
    EXPECT_EQ(failure, 0u);
  }
  EXPECT_EQ(guarded, 20000);
}

}  // namespace
}  // namespace kiv
