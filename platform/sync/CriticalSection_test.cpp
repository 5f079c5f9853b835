/*
 * Has eight threads enter one critical section twice per round, then checks from other threads
 * that it is refused while held and granted once left.
 */
#include <gtest/gtest.h>
#include <windows.h>

#include <thread>
#include <vector>

TEST(CriticalSection, LetsInOneThreadAtATimeHoweverOften) {
  static CRITICAL_SECTION section;  // all zero: works without having been initialised
  int entries = 0;
  std::vector<std::thread> threads;
  for (int i = 0; i < 8; ++i)
    threads.emplace_back([&] {
      for (int n = 0; n < 20'000; ++n) {
        EnterCriticalSection(&section);
        ASSERT_TRUE(TryEnterCriticalSection(&section));
        ++entries;
        LeaveCriticalSection(&section);
        // Still inside: the leave above only took the depth from 2 to 1.
        ++entries;
        LeaveCriticalSection(&section);
      }
    });
  for (auto& thread : threads) thread.join();
  // 8 threads * 20,000 rounds * 2 increments; an increment lost to a race would make it less.
  EXPECT_EQ(entries, 320'000);

  EnterCriticalSection(&section);
  std::thread([&] { EXPECT_FALSE(TryEnterCriticalSection(&section)); }).join();
  LeaveCriticalSection(&section);
  std::thread([&] { EXPECT_TRUE(TryEnterCriticalSection(&section)); }).join();
}
