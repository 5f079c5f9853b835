#include "transports/ip/SharedSearch.h"

#include <gtest/gtest.h>

#include <deque>
#include <set>

#include "framework/base/Exception.h"
#include "framework/base/Guarded.h"
#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"

namespace kiv {
namespace {

/// The first search is under way when all others call. It tells the number of the search that each has its result from;
/// 0 when that has failed.
std::multiset<int> search(int callers, int failing) {
  SharedSearch<int> searches;
  std::atomic<int> begun = 0, underWay = 0, called = 0;
  Event hasBegun;
  auto look = [&] {
    const int number = ++begun;
    EXPECT_EQ(++underWay, 1);
    hasBegun.set();
    while (called < callers) Sleep(1);
    if (number == 1) Sleep(500);  // for the last one to get from its count to the lock
    --underWay;
    if (number == failing) throw Win32Exception("no network", 10051);
    return number;
  };
  Guarded<std::multiset<int>> results;
  auto call = [&](ThreadRun&) -> DWORD {
    ++called;
    int result = 0;
    guard([&] { result = searches.run(look); });
    results.change([=](auto& all) { all.insert(result); });
    return 0;
  };
  std::deque<Thread> threads;
  threads.emplace_back(call).start();
  hasBegun.wait(INFINITE);
  while (threads.size() < static_cast<size_t>(callers)) threads.emplace_back(call).start();
  for (Thread& thread : threads) thread.join(INFINITE);
  return results.get();
}

TEST(SharedSearch, GivesItsResultToAllWhoHaveWaited) {
  EXPECT_EQ(search(5, 0), (std::multiset<int>{1, 2, 2, 2, 2}));
}

TEST(SharedSearch, LetsTheOthersTryWhenItFails) {
  EXPECT_EQ(search(5, 2), (std::multiset<int>{0, 1, 3, 3, 3}));
}

}  // namespace
}  // namespace kiv
