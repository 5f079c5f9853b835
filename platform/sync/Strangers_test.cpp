// Every account may write the files of objects that are open to everybody, and lock the folder where all of them lie.

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <windows.h>

#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/computer/ThreadSanitizer.h"

using platform::Computer;
using platform::Program;

namespace {

constexpr char kName[] = "shared by all";

// WINROOT is the root folder of the computer that the program runs on, so each test meets only its
// own computer's files.
std::string placeOf(const std::string& name) {
  return std::string(getenv("WINROOT")) + "/run/" + name;
}

TEST_PROGRAM(cutter) {
  becomeOrdinaryUser();
  // Cuts the file to nothing about once a millisecond, without end. The result does not matter,
  // since the file may be missing at the moment.
  for (puts("cuts");; Sleep(1))
    [[maybe_unused]] int isCut = truncate(placeOf(std::string("obj/") + kName + "~0").c_str(), 0);
}

/// Lays things into the way that never open, or cannot be taken away.
TEST_PROGRAM(blocker) {
  becomeOrdinaryUser();
  const std::string object = placeOf(std::string("obj/") + kName);
  // A folder with another inside cannot be removed by a plain rmdir, and opening a FIFO can block
  // until somebody opens its other end. The exit code is 0 only if all four were laid.
  return mkdir((object + "~0").c_str(), 0755) || mkdir((object + "~0/x").c_str(), 0755) ||
         mkfifo((object + "~65534").c_str(), 0666) || mkfifo(placeOf("clock").c_str(), 0666);
}

/// Has the event open, and keeps all others from changing it.
TEST_PROGRAM(hinderer) {
  becomeOrdinaryUser();
  const int file = open(placeOf(std::string("obj/") + kName + "~0").c_str(), O_RDWR);
  // lockf counts from the current position, so this locks the single byte at offset 1. F_TLOCK
  // fails instead of waiting, and the exit code 1 then ends the program before it says that it
  // keeps anything.
  if (lseek(file, 1, SEEK_SET) != 1 || lockf(file, F_TLOCK, 1) != 0) return 1;
  puts("keeps it");
  Sleep(INFINITE);
  return 0;
}

TEST_PROGRAM(setter) {
  Everyone everyone;
  HANDLE event = CreateEventA(&everyone, TRUE, FALSE, kName);
  puts("has it");
  // Holds the setter back until the test has seen the hinderer take its lock.
  getchar();
  // The event is reset by hand, so the wait of 0 ms only looks at it. Each round must see its own
  // signal and then clear it.
  for (int i = 0; i < 10; ++i)
    if (!SetEvent(event) || WaitForSingleObject(event, 0) != WAIT_OBJECT_0 || !ResetEvent(event)) return 1;
  return 0;
}

/// Takes the mutex 1000 times, each with a new handle.
TEST_PROGRAM(taker) {
  Everyone everyone;
  for (int i = 0; i < 1000; ++i) {
    HANDLE mutex = CreateMutexA(&everyone, FALSE, kName);
    // An abandoned mutex counts as a failure too, and the limit of 60 s turns a hang into exit
    // code 1. Code 2 means that the release or the close has failed.
    if (WaitForSingleObject(mutex, 60000) != WAIT_OBJECT_0) return 1;
    if (!ReleaseMutex(mutex) || !CloseHandle(mutex)) return 2;
  }
  return 0;
}

/// Makes an event where others will have a mutex: for himself, or open to everybody.
TEST_PROGRAM(spoiler) {
  becomeOrdinaryUser();
  Everyone everyone;
  // Without the attributes the event is for the spoiler's own user alone, so the takers meet a
  // name that they may not even open.
  if (!CreateEventA(words[1] == "open" ? &everyone : nullptr, TRUE, FALSE, kName)) return 1;
  puts("has it");
  Sleep(INFINITE);
  return 0;
}

TEST_PROGRAM(othertaker) {
  // A user other than the spoiler's, so that a taker runs who neither owns the event nor is root.
  becomeOrdinaryUser(kAnotherUser);
  return platform::TestProgram::find("taker")({});
}

TEST_PROGRAM(keeper) {
  becomeOrdinaryUser();
  // The descriptors are never closed, because each lock lasts only as long as its file is open.
  // They stay until the process ends.
  for (const char* folder : {"obj", "profiles", "windows"})
    if (flock(open(placeOf(folder).c_str(), O_RDONLY), LOCK_EX) != 0) return 1;
  puts("keeps them");
  Sleep(INFINITE);
  return 0;
}

TEST_PROGRAM(beginner) {
  // Exit code 0 needs both a named mutex and a written profile entry. The number in words[1] gives
  // each program an entry of its own.
  return !CreateMutexA(nullptr, FALSE, "of one's own") ||
         !WriteProfileStringA("windows", words[1].c_str(), "x");
}

class Strangers : public testing::Test {
protected:
  void SetUp() override {
    if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  }
  Computer computer_;
};

TEST_F(Strangers, CutOffTheFileOfAMutexInVain) {
  if (kHasThreadSanitizer) GTEST_SKIP() << "a page that is cut off stops it";
  Everyone everyone;
  Program first = computer_.start("taker");
  // One run without disturbance comes first, so that a failure below can be put down to the
  // cutter.
  ASSERT_EQ(first.wait(), 0u);
  Program cutter = computer_.start("cutter");
  cutter.waitForOutput("cuts");
  Program one = computer_.start("taker"), other = computer_.start("taker");
  EXPECT_EQ(one.wait(), 0u);
  EXPECT_EQ(other.wait(), 0u);
}

TEST_F(Strangers, LayNothingIntoTheWayOfOthers) {
  // The blocker's mkfifo would fail if something already lay there.
  std::filesystem::remove(computer_.root() / "run/clock");  // only tests have one
  EXPECT_EQ(computer_.start("blocker").wait(), 0u);
  Program one = computer_.start("taker"), other = computer_.start("taker");
  EXPECT_EQ(one.wait(), 0u);
  EXPECT_EQ(other.wait(), 0u);
}

TEST_F(Strangers, KeepNobodyFromAMutexWithAnEventOfItsName) {
  for (const char* kind : {"open", "closed"}) {
    Program spoiler = computer_.start(std::string("spoiler ") + kind);
    spoiler.waitForOutput("has it");
    // Both run at once, one as the user of the test and one as a third user, and compete for the
    // mutex while the spoiler still holds its event.
    Program one = computer_.start("taker"), other = computer_.start("othertaker");
    EXPECT_EQ(one.wait(), 0u) << kind;
    EXPECT_EQ(other.wait(), 0u) << kind;
  }
}

TEST_F(Strangers, KeepNobodyFromSettingAnEvent) {
  Program setter = computer_.start("setter");
  setter.waitForOutput("has it");
  // Started only after the setter has its event, because the hinderer opens the file without
  // creating it.
  Program hinderer = computer_.start("hinderer");
  hinderer.waitForOutput("keeps it");
  setter.tell("go on");
  EXPECT_EQ(setter.wait(), 0u);
}

/// The first program waits 2 s for each folder, and the others do not.
TEST_F(Strangers, LockFoldersOfAllInVain) {
  Program keeper = computer_.start("keeper");
  keeper.waitForOutput("keeps them");
  const DWORD start = GetTickCount();
  // The limit is 10 * 2000 = 20000 ms. The first program may spend 3 * 2000 = 6000 ms on the three
  // folders, but if each of the ten waited for even one folder, the limit would be reached.
  constexpr DWORD kPrograms = 10, kPatience = 2000;
  for (DWORD i = 0; i < kPrograms; ++i)
    EXPECT_EQ(computer_.start("beginner " + std::to_string(i)).wait(), 0u);
  EXPECT_LT(GetTickCount() - start, kPrograms * kPatience);
}

}  // namespace
