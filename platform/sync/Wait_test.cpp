/*
 * Checks waits among the threads of one process: which objects a wait takes, what it refuses, and
 * that no signal is lost or counted twice. Tests that need sleeping threads poll waitersOf through
 * untilWaiting before they signal, so the order of events is certain. The last two tests repeat a
 * narrow race many times instead, with the number of rounds set by rounds().
 */
#include "platform/sync/Wait.h"

#include <gtest/gtest.h>
#include <windows.h>

#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <thread>
#include <vector>

using namespace std::chrono_literals;
using platform::waitersOf;

namespace {

/// Closes its events at the end of the test.
struct Events {
  std::vector<HANDLE> handles;

  explicit Events(std::initializer_list<BOOL> signalled, BOOL manualReset = FALSE) {
    // Without a name each event is new, and by default automatic: a successful wait uses up its
    // signal.
    for (BOOL state : signalled) handles.push_back(CreateEventA(nullptr, manualReset, state, nullptr));
  }
  ~Events() { std::ranges::for_each(handles, CloseHandle); }

  DWORD wait(BOOL all, DWORD milliseconds = 0) {
    return WaitForMultipleObjects(static_cast<DWORD>(handles.size()), handles.data(), all, milliseconds);
  }
};

int rounds(int all) {
#ifdef HOUSE_SANITIZED
  all /= 10;
#endif
  // Runs a twentieth unless TEST_LONG is set: 100'000 rounds become 5'000, and 500 in a sanitized
  // build.
  return getenv("TEST_LONG") ? all : all / 20;
}

void untilWaiting(HANDLE object, size_t threads = 1) {
  auto end = std::chrono::steady_clock::now() + 60s;
  // Counts the records in the object's list. A thread listed there need not be asleep yet, but a
  // signal ends its wait all the same.
  while (waitersOf(object) < threads) {
    std::this_thread::yield();
    // The limit turns a lost wake-up into a failed test instead of a hang.
    if (std::chrono::steady_clock::now() > end) throw std::runtime_error("a thread has missed its signal");
  }
}

}  // namespace

TEST(Wait, ForAnyTakesOnlyTheLowestSignalledObject) {
  Events events{FALSE, TRUE, TRUE};
  EXPECT_EQ(events.wait(FALSE, INFINITE), WAIT_OBJECT_0 + 1);
  // The first wait has used up event 1 and left event 2 alone, so this one gets 2 and the third
  // finds nothing.
  EXPECT_EQ(events.wait(FALSE, INFINITE), WAIT_OBJECT_0 + 2);
  EXPECT_EQ(events.wait(FALSE), WAIT_TIMEOUT);
}

TEST(Wait, ForAllTakesNothingBeforeItCanTakeAll) {
  Events events{TRUE, FALSE};
  std::thread waiter([&] { EXPECT_EQ(events.wait(TRUE, INFINITE), WAIT_OBJECT_0); });
  untilWaiting(events.handles[1]);
  EXPECT_EQ(WaitForSingleObject(events.handles[0], 0), WAIT_OBJECT_0) << "still there for others";
  // Event 0 was just used up by the line above, so the waiter still lacks one and must stay in the
  // list.
  SetEvent(events.handles[1]);
  EXPECT_EQ(waitersOf(events.handles[1]), 1u);
  SetEvent(events.handles[0]);
  waiter.join();
  // The finished wait has used up both signals.
  EXPECT_EQ(events.wait(FALSE), WAIT_TIMEOUT);
}

TEST(Wait, LeavesTheLastErrorWhenItTimesOut) {
  Events events{FALSE, FALSE};
  SetLastError(ERROR_IO_PENDING);
  EXPECT_EQ(events.wait(FALSE, 1), WAIT_TIMEOUT);
  EXPECT_EQ(GetLastError(), ERROR_IO_PENDING);
}

TEST(Wait, RefusesWhatItCannotWaitFor) {
  Events events{TRUE};
  HANDLE event = events.handles[0];
  // Signalled, so that a wait with it could succeed at once if it were not refused for its name.
  HANDLE named = CreateEventA(nullptr, TRUE, TRUE, "vr__ Finished Event");
  HANDLE closed = CreateEventA(nullptr, TRUE, TRUE, nullptr);
  CloseHandle(closed);
  struct {
    std::vector<HANDLE> handles;
    BOOL all;
    DWORD code;
  } cases[] = {{{}, FALSE, ERROR_INVALID_PARAMETER},
               {std::vector<HANDLE>(MAXIMUM_WAIT_OBJECTS + 1, event), FALSE, ERROR_INVALID_PARAMETER},
               {{event, event}, TRUE, ERROR_INVALID_PARAMETER},
               {{closed}, FALSE, ERROR_INVALID_HANDLE},
               {{event, closed}, FALSE, ERROR_INVALID_HANDLE},
               {{event, named}, FALSE, ERROR_NOT_SUPPORTED}};
  for (auto& [handles, all, code] : cases) {
    SetLastError(0);
    EXPECT_EQ(WaitForMultipleObjects(static_cast<DWORD>(handles.size()), handles.data(), all, 0),
              WAIT_FAILED);
    EXPECT_EQ(GetLastError(), code);
  }
  // The event was signalled from the start and stood in several refused waits, also as the first
  // handle before a bad one.
  EXPECT_EQ(WaitForSingleObject(event, 0), WAIT_OBJECT_0) << "a refused wait takes nothing";
  CloseHandle(named);
}

TEST(Event, AutomaticOneEndsOneWaitForEachTimeItIsSet) {
  Events events{FALSE};
  HANDLE event = events.handles[0];
  SetEvent(event);
  // Setting it twice leaves one signal, not two.
  SetEvent(event);
  EXPECT_EQ(WaitForSingleObject(event, 0), WAIT_OBJECT_0);
  EXPECT_EQ(WaitForSingleObject(event, 0), WAIT_TIMEOUT);

  std::vector<std::thread> waiters;
  for (int i = 0; i < 3; ++i) waiters.emplace_back([&] { WaitForSingleObject(event, INFINITE); });
  untilWaiting(event, 3);
  SetEvent(event);
  // No need to poll: SetEvent takes the freed waiter off the list before it returns.
  EXPECT_EQ(waitersOf(event), 2u);
  SetEvent(event);
  SetEvent(event);
  for (auto& waiter : waiters) waiter.join();
  EXPECT_EQ(WaitForSingleObject(event, 0), WAIT_TIMEOUT);
}

// A missed wake-up here is a scan job that never begins.
TEST(Event, FreesAllWhoWaitThoughItIsResetAtOnce) {
  const int count = rounds(100'000);
  // Two events take turns, so a freed thread goes on to wait for the other one and cannot slip
  // twice through the same signal.
  Events events({FALSE, FALSE}, TRUE);
  std::vector<std::thread> waiters;
  for (int i = 0; i < 8; ++i)
    waiters.emplace_back([&] {
      for (int round = 0; round < count; ++round) WaitForSingleObject(events.handles[round % 2], INFINITE);
    });
  for (int round = 0; round < count; ++round) {
    HANDLE event = events.handles[round % 2];
    // All eight must be in the list before the signal, because the reset follows at once and a
    // latecomer would sleep through the round.
    untilWaiting(event, waiters.size());
    SetEvent(event);
    ResetEvent(event);
  }
  for (auto& waiter : waiters) waiter.join();
}

// So does who starts a thread: it destroys the event by which the thread says that it runs.
TEST(Event, CanBeClosedByItsWaiterWhileItIsBeingSet) {
  const int count = rounds(1'000'000);
  HANDLE next = CreateEventA(nullptr, FALSE, FALSE, nullptr);
  std::atomic<HANDLE> event = nullptr;
  std::thread setter([&] {
    for (int i = 0; i < count; ++i) {
      WaitForSingleObject(next, INFINITE);
      SetEvent(event);
    }
  });
  for (int i = 0; i < count; ++i) {
    // Alternates between automatic events and those reset by hand. The new handle must be stored
    // before next is set, as the setter reads it right after that.
    event = CreateEventA(nullptr, i % 2, FALSE, nullptr);
    SetEvent(next);
    ASSERT_EQ(WaitForSingleObject(event, INFINITE), WAIT_OBJECT_0);
    // The wait can return while SetEvent is still finishing in the other thread, so this close may
    // overtake it.
    ASSERT_TRUE(CloseHandle(event));
  }
  setter.join();
  CloseHandle(next);
}
