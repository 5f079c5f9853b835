#include "framework/threads/Thread.h"

#include <gtest/gtest.h>

#include "framework/base/Exception.h"

namespace kiv {
namespace {

TEST(Thread, StartsWhileTheWorkGoesOn) {
  struct Worker {
    int work() {
      go.wait(INFINITE);
      return 7;
    }
    Event go;
  } worker;
  MethodRunnable<Worker> runnable(worker, &Worker::work);
  Thread thread(runnable);
  HANDLE handle;
  DWORD code = 0;
  EXPECT_FALSE(thread.getHandle(handle));
  EXPECT_FALSE(thread.join(0));

  thread.start();
  EXPECT_TRUE(thread.getHandle(handle));
  EXPECT_FALSE(thread.join(0));
  EXPECT_FALSE(thread.getExitCode(code));
  worker.go.set();
  EXPECT_TRUE(thread.join(INFINITE));
  EXPECT_TRUE(thread.getExitCode(code));
  EXPECT_EQ(code, 7u);
}

TEST(Thread, EndsWithTheCodeOfWhatItsWorkRaises) {
  struct Case {
    FunctionRunnable::Function work;
    DWORD code;
  };
  const Case kCases[] = {
      {[](void* argument) { return *static_cast<DWORD*>(argument); }, 0xFFFFFFFE},
      {[](void*) -> DWORD { throw Win32Exception("", 5); }, 5},
      {[](void*) -> DWORD { throw Exception("", 0); }, 1359},
      {[](void*) -> DWORD { throw std::bad_alloc(); }, 1359},
  };
  for (const Case& c : kCases) {
    DWORD argument = 0xFFFFFFFE, code = 0;
    FunctionRunnable runnable(c.work, &argument);
    Thread thread(runnable);
    thread.startAndWait();
    EXPECT_TRUE(thread.getExitCode(code));
    EXPECT_EQ(code, c.code);
  }
}

TEST(Thread, IsWokenToEnd) {
  Thread sleeper([](ThreadRun& run) -> DWORD { return run.sleep(INFINITE) || !run.isStopping(); });
  Thread waiter([](ThreadRun& run) { return WaitForSingleObject(run.getStopEvent(), INFINITE); });
  for (Thread* thread : {&sleeper, &waiter}) {
    thread->start();
    EXPECT_TRUE(thread->stop(INFINITE));
    DWORD code;
    EXPECT_TRUE(thread->getExitCode(code));
    EXPECT_EQ(code, 0u);
  }
}

TEST(Thread, GivenUpTouchesNothingOfItsOwner) {
  auto outside = std::make_shared<Event>();  // stands for a client's callback
  auto reached = std::make_shared<Event>();
  auto owned = std::make_unique<int>(0);
  auto late = std::make_unique<Thread>([=, count = owned.get()](ThreadRun& run) -> DWORD {
    EXPECT_TRUE(run.whileOwned([&] { ++*count; }));
    reached->set();
    outside->wait(INFINITE);
    EXPECT_TRUE(run.isStopping());
    return run.whileOwned([&] { ++*count; }) || run.enterModule(nullptr);
  });
  late->start();
  reached->wait(INFINITE);

  EXPECT_FALSE(late->stop(1));
  EXPECT_EQ(*owned, 1);
  owned.reset();
  HANDLE handle;
  late->getHandle(handle);
  outside->set();
  EXPECT_TRUE(late->join(INFINITE));
  DWORD code;
  EXPECT_TRUE(late->getExitCode(code));
  EXPECT_EQ(code, 0u);
}

// The owner may go at any moment: while the thread takes a step, between two steps, at its end.
TEST(Thread, OwnerNeverLeavesInTheMiddleOfAStep) {
  const int rounds = getenv("TEST_LONG") ? 10000 : 300;
  for (int round = 0; round < rounds; ++round) {
    auto owned = std::make_unique<int>(0);
    Thread thread([count = owned.get(), round](ThreadRun& run) -> DWORD {
      for (int step = 0; step < round % 50 && run.whileOwned([&] { ++*count; }); ++step) continue;
      return 0;
    });
    thread.launch();
    if (round % 2) Sleep(0);
    thread.stop(0);
    owned.reset();
  }
}

TEST(Thread, MayDestroyItsOwner) {
  struct Reader {
    std::unique_ptr<Thread> thread;
  };
  Event gone;
  auto reader = std::make_shared<Reader>();
  reader->thread = std::make_unique<Thread>([reader, &gone](ThreadRun&) mutable -> DWORD {
    reader.reset();
    gone.set();
    return 0;
  });
  Thread& thread = *reader->thread;
  reader.reset();
  thread.launch();
  EXPECT_TRUE(gone.wait(INFINITE));
}

}  // namespace
}  // namespace kiv
