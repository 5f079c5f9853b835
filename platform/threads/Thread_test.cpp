/*
 * Tests threads through the Windows calls that programs use: start one, wait for its handle, then
 * read its exit code. The small thread bodies hand back what they found as that code, so little
 * has to be shared between threads. The wait comes first, as a thread that still runs has only
 * STILL_ACTIVE to show. Some tests repeat themselves many times, so that carriers are used again
 * and a wrong order at a thread's end has a chance to show.
 */
#include "platform/threads/Thread.h"

#include <gtest/gtest.h>
#include <objbase.h>
#include <windows.h>

#include <map>
#include <set>

#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"

using namespace platform;

namespace {

// Uses EXPECT, since ASSERT works only in functions that return void.
DWORD exitCodeOf(HANDLE thread) {
  DWORD code = 0;
  EXPECT_TRUE(GetExitCodeThread(thread, &code));
  return code;
}

DWORD WINAPI answerOwnId(LPVOID) {
  return GetCurrentThreadId();
}

DWORD WINAPI waitFor(LPVOID event) {
  WaitForSingleObject(event, INFINITE);
  // The highest bit is set, so a code that loses bits on its way does not compare equal.
  return 0xFEDCBA98;
}

// Ends as the mutex's owner, without a release: that leaves it to be abandoned.
DWORD WINAPI keepMutex(LPVOID mutex) {
  return WaitForSingleObject(mutex, INFINITE);
}

}  // namespace

TEST(Thread, RunsUnderItsIdAndLeavesItsCode) {
  HANDLE event = CreateEventA(nullptr, TRUE, FALSE, nullptr);
  DWORD id = 0;
  HANDLE waiting = CreateThread(nullptr, 4096, waitFor, event, 0, nullptr);
  HANDLE answering = CreateThread(nullptr, 4096, answerOwnId, nullptr, 0, &id);

  EXPECT_EQ(WaitForSingleObject(answering, INFINITE), WAIT_OBJECT_0);
  EXPECT_EQ(exitCodeOf(answering), id);
  EXPECT_NE(id, 0u);

  // Nobody has set the event yet, so this thread cannot have ended.
  EXPECT_EQ(exitCodeOf(waiting), STILL_ACTIVE);
  EXPECT_EQ(WaitForSingleObject(waiting, 0), WAIT_TIMEOUT);
  SetEvent(event);
  EXPECT_EQ(WaitForSingleObject(waiting, INFINITE), WAIT_OBJECT_0);
  EXPECT_EQ(exitCodeOf(waiting), 0xFEDCBA98);
  for (HANDLE handle : {event, waiting, answering}) CloseHandle(handle);
}

TEST(Thread, ItsMutexesAreAbandonedBeforeItsHandleIsSignalled) {
  HANDLE mutex = CreateMutexA(nullptr, FALSE, nullptr);
  for (int i = 0; i < 200; ++i) {
    HANDLE thread = CreateThread(nullptr, 0, keepMutex, mutex, 0, nullptr);
    ASSERT_EQ(WaitForSingleObject(thread, INFINITE), WAIT_OBJECT_0);
    // The timeout of 0 is the point: were the handle signalled first, a round could find the mutex
    // still owned and get WAIT_TIMEOUT.
    ASSERT_EQ(WaitForSingleObject(mutex, 0), WAIT_ABANDONED);
    // An abandoned mutex still goes to the one who waited. Without this release the next round's
    // thread would wait for ever.
    ReleaseMutex(mutex);
    CloseHandle(thread);
  }
  CloseHandle(mutex);
}

TEST(Thread, InheritsNothingFromOneThatHasEnded) {
  LPTHREAD_START_ROUTINE untidy = [](LPVOID) -> DWORD {
    // CoInitialize gives S_OK only for the first call on a thread and S_FALSE for a repeated one.
    // Neither it nor the last error is tidied up here, so leftovers would turn the next thread's
    // code into 0.
    bool isFresh = GetLastError() == ERROR_SUCCESS && CoInitialize(nullptr) == S_OK;
    SetLastError(ERROR_BUSY);
    return isFresh;
  };
  std::set<DWORD> ids;
  for (int i = 0; i < 200; ++i) {
    DWORD id = 0;
    HANDLE thread = CreateThread(nullptr, 0, untidy, nullptr, 0, &id);
    WaitForSingleObject(thread, INFINITE);
    ASSERT_EQ(exitCodeOf(thread), 1u);
    CloseHandle(thread);
    ids.insert(id);
  }
  // With 200 different ids no carrier would have been used twice, and the loop would have proved
  // nothing.
  EXPECT_LT(ids.size(), 200u) << "no carrier has had a second thread";
}

TEST(Thread, KeepsItsIdAsLongAsItsHandleIsOpen) {
  std::map<DWORD, HANDLE> threads;
  for (int i = 0; i < 50; ++i) {
    HANDLE thread = CreateThread(nullptr, 0, answerOwnId, nullptr, 0, nullptr);
    WaitForSingleObject(thread, INFINITE);
    // The handles stay open until the end, so an id that came twice would already be in the map.
    EXPECT_TRUE(threads.emplace(exitCodeOf(thread), thread).second);
  }
  for (auto [id, thread] : threads) CloseHandle(thread);
}

// A thread that outlives its module's last user gives its module back below its own frames.
TEST(Thread, CanEndDeepInsideWithALastStep) {
  // Static, because a lambda that captures cannot become an LPTHREAD_START_ROUTINE.
  static bool stepRan, leftNormally;
  LPTHREAD_START_ROUTINE body = [](LPVOID) -> DWORD {
    try {
      // The jump is no exception: it passes the catch below, and the code is 7, not 8.
      endThread(7, [] { stepRan = true; });
    } catch (...) {
    }
    leftNormally = true;
    return 8;
  };
  HANDLE thread = CreateThread(nullptr, 0, body, nullptr, 0, nullptr);
  EXPECT_EQ(WaitForSingleObject(thread, INFINITE), WAIT_OBJECT_0);
  EXPECT_EQ(exitCodeOf(thread), 7u);
  EXPECT_TRUE(stepRan);
  EXPECT_FALSE(leftNormally);
  CloseHandle(thread);
}

TEST(Thread, OtherHandlesAreInvalid) {
  // A valid handle, but of another kind, which the search for a Thread must refuse.
  HANDLE event = CreateEventA(nullptr, TRUE, FALSE, nullptr);
  DWORD code;
  EXPECT_FALSE(GetExitCodeThread(event, &code));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
  EXPECT_FALSE(SetThreadPriority(event, THREAD_PRIORITY_NORMAL));
  CloseHandle(event);
}

TEST_PROGRAM(throwing) {
  HANDLE thread = CreateThread(
      nullptr, 0, [](LPVOID) -> DWORD { throw std::runtime_error("the reason"); }, nullptr, 0, nullptr);
  return WaitForSingleObject(thread, INFINITE);
}

TEST(Thread, AnExceptionThatLeavesItEndsTheProcess) {
  // An abort shows as 128 + 6 = 134. Had the process survived, it would have returned the result
  // of its wait.
  EXPECT_EQ(Computer::own().start("throwing").wait(), 128u + SIGABRT);
}
