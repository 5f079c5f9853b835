/*
 * Checks what named events and mutexes look like from other processes, other users and another
 * computer. The small programs creator and waiter run as processes of their own and hand back an
 * error code or a wait result as their exit code, which the tests read through wait(). All tests
 * use the same name, so each must have closed its handles before it ends, or the next would find
 * an object where it expects none. Steps that need a second user run only as root and are passed
 * over otherwise.
 */
#include <gtest/gtest.h>
#include <unistd.h>
#include <windows.h>

#include <algorithm>
#include <atomic>
#include <fstream>
#include <thread>
#include <vector>

#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"

using platform::Computer;
using platform::Program;

namespace {

constexpr char kName[] = "vr__ Finished Event";

/// What every user may use, as the framework's Event and Mutex describe it.
struct Everyone {
  SECURITY_DESCRIPTOR descriptor;
  // Points into this same record: a copy of it would still refer to the descriptor of the
  // original.
  SECURITY_ATTRIBUTES attributes{sizeof attributes, &descriptor, FALSE};

  Everyone() {
    InitializeSecurityDescriptor(&descriptor, SECURITY_DESCRIPTOR_REVISION);
    // A list that is present but null grants access to everybody, whereas an empty list would
    // grant it to nobody.
    SetSecurityDescriptorDacl(&descriptor, TRUE, nullptr, FALSE);
  }
};

/// The last error after another program has created the event.
uint32_t codeElsewhere(Computer& computer, const char* user = "") {
  // The exit code is the creator's last error: ERROR_SUCCESS when it made a new event,
  // ERROR_ALREADY_EXISTS when it found ours.
  return computer.start(std::string("creator ") + user).wait();
}

/// Only root can try it.
void expectForAnotherUser(uint32_t code, const char* user = "65534") {
  if (geteuid() == 0) {
    EXPECT_EQ(codeElsewhere(Computer::own(), user), code) << user;
  }
}

/// Sleeps in the kernel for a word that it shares with other processes.
bool isWaiting(DWORD thread) {
  std::string call, word, operation;
  std::ifstream("/proc/self/task/" + std::to_string(thread) + "/syscall") >> call >> word >> operation;
  // On x86-64, call 202 is futex and operation 0 a plain wait; a wait private to the process would
  // show 0x80. A thread that is running shows no call number, so it does not match either.
  return call == "202" && operation == "0x0";
}

}  // namespace

TEST_PROGRAM(creator) {
  // The user changes before the event is made, so that the event belongs to the new one. ~0 stands
  // apart from the error codes that the tests expect.
  if (words.size() > 1 && setuid(static_cast<uid_t>(std::stoul(words[1]))) != 0) return ~0u;
  CreateEventA(nullptr, TRUE, FALSE, kName);
  return GetLastError();
}

TEST_PROGRAM(waiter) {
  HANDLE event = CreateEventA(nullptr, FALSE, FALSE, kName);
  // Says only that the event is open, not that the wait has begun, so a signal may arrive before
  // the wait does.
  puts("waits");
  return WaitForSingleObject(event, INFINITE);
}

TEST(NamedObject, IsNewOnlyUntilItIsClosed) {
  for (const char* name : {kName, "../a/b", ".", "100%", "..%2F"}) {
    HANDLE first = CreateEventA(nullptr, TRUE, TRUE, name);
    EXPECT_EQ(GetLastError(), ERROR_SUCCESS);
    HANDLE second = CreateEventA(nullptr, TRUE, FALSE, name);
    EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS);
    EXPECT_NE(first, second);
    // The second call asked for an unsignalled event but got the first one's state: initial values
    // count only for whoever creates the object.
    EXPECT_EQ(WaitForSingleObject(second, 0), WAIT_OBJECT_0);
    EXPECT_FALSE(CreateMutexA(nullptr, FALSE, name));
    EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);

    CloseHandle(first);
    CloseHandle(second);
    // With the last handle closed the name is free again, even for an object of another kind.
    HANDLE again = CreateMutexA(nullptr, FALSE, name);
    EXPECT_EQ(GetLastError(), ERROR_SUCCESS) << name;
    CloseHandle(again);
  }
}

TEST(NamedObject, BelongsToItsComputerAndUser) {
  Computer other;
  Everyone everyone;
  HANDLE own = CreateEventA(nullptr, TRUE, FALSE, kName);
  EXPECT_EQ(codeElsewhere(Computer::own()), ERROR_ALREADY_EXISTS);
  EXPECT_EQ(codeElsewhere(other), ERROR_SUCCESS);
  expectForAnotherUser(ERROR_ACCESS_DENIED);
  // The same event, refused to the other user a moment ago, opens once its descriptor lets
  // everybody in.
  EXPECT_TRUE(SetKernelObjectSecurity(own, DACL_SECURITY_INFORMATION, &everyone.descriptor));
  expectForAnotherUser(ERROR_ALREADY_EXISTS);
  CloseHandle(own);

  HANDLE shared = CreateEventA(&everyone.attributes, TRUE, FALSE, kName);
  expectForAnotherUser(ERROR_ALREADY_EXISTS);
  CloseHandle(shared);
}

TEST(NamedObject, OfDeadProcessesIsInNobodysWay) {
  // The creator never closes its handle, so its event has to vanish with the process.
  EXPECT_EQ(codeElsewhere(Computer::own()), ERROR_SUCCESS);
  // The first user comes back after another, so what either has left behind must hinder neither.
  for (const char* user : {"65534", "65533", "65534"}) expectForAnotherUser(ERROR_SUCCESS, user);
  EXPECT_EQ(codeElsewhere(Computer::own()), ERROR_SUCCESS);
}

TEST(NamedEvent, CanOnlyBeOpenedWhileSomebodyHasIt) {
  EXPECT_FALSE(OpenEventA(EVENT_ALL_ACCESS, TRUE, kName));
  EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);
  Program owner = Computer::own().start("waiter");
  // Without this the event might not exist yet, and opening it never creates one.
  owner.waitForOutput("waits");
  HANDLE event = OpenEventA(EVENT_ALL_ACCESS, TRUE, kName);
  EXPECT_TRUE(SetEvent(event));
  EXPECT_EQ(owner.wait(), WAIT_OBJECT_0);
  CloseHandle(event);
  EXPECT_FALSE(OpenEventA(EVENT_ALL_ACCESS, TRUE, kName));

  HANDLE mutex = CreateMutexA(nullptr, FALSE, kName);
  EXPECT_FALSE(OpenEventA(EVENT_ALL_ACCESS, TRUE, kName));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
  CloseHandle(mutex);
}

TEST(NamedEvent, AutomaticOneFreesOneProcessEachTime) {
  HANDLE event = CreateEventA(nullptr, FALSE, FALSE, kName);
  std::vector<Program> waiters;
  for (int i = 0; i < 5; ++i) waiters.push_back(Computer::own().start("waiter"));
  for (auto& waiter : waiters) waiter.waitForOutput("waits");
  waiters[0].kill();  // and it takes no signal with it
  // Five waiters less the killed one leave four, so running goes 3, 2, 1, 0. Each signal must have
  // freed its process before the next is given, since setting an automatic event that is already
  // set adds nothing.
  for (size_t running = waiters.size() - 1; running-- > 0;) {
    SetEvent(event);
    while (std::ranges::count_if(waiters, &Program::isRunning) > static_cast<ptrdiff_t>(running)) Sleep(1);
  }
  // The loop would not notice two processes freed at once, but then a later signal would find no
  // taker and still be here.
  EXPECT_EQ(WaitForSingleObject(event, 0), WAIT_TIMEOUT) << "one signal has freed two";
  CloseHandle(event);
}

TEST(NamedEvent, FreesWhoWaitsThoughItIsResetAtOnce) {
  for (BOOL manualReset : {FALSE, TRUE}) {
    HANDLE event = CreateEventA(nullptr, manualReset, FALSE, kName);
    std::atomic<DWORD> id = 0;
    std::thread waiter([&] {
      id = GetCurrentThreadId();
      for (int i = 0; i < 1000; ++i) EXPECT_EQ(WaitForSingleObject(event, INFINITE), WAIT_OBJECT_0);
      id = 0;
    });
    while (id == 0) std::this_thread::yield();
    while (id != 0) {
      // Signals only a thread that is asleep in the kernel. If id turns 0 between the two reads,
      // there is no such thread to look up and the loop ends.
      if (!isWaiting(id)) continue;
      SetEvent(event);
      // The waiter wakes to an event that is no longer set, and must still count this as its
      // signal.
      ResetEvent(event);
    }
    waiter.join();
    CloseHandle(event);
  }
}
