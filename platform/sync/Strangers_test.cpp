// Every account may lock the folders where all processes meet.

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>
#include <windows.h>

#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"

using platform::Computer;
using platform::Program;

namespace {

std::string placeOf(const std::string& name) {
  return std::string(getenv("WINROOT")) + "/run/" + name;
}

TEST_PROGRAM(keeper) {
  becomeOrdinaryUser();
  for (const char* folder : {"obj", "profiles", "windows"})
    if (flock(open(placeOf(folder).c_str(), O_RDONLY), LOCK_EX) != 0) return 1;
  puts("keeps them");
  Sleep(INFINITE);
  return 0;
}

TEST_PROGRAM(beginner) {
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

/// The first program waits 2 s for each folder, and the others do not.
TEST_F(Strangers, LockFoldersOfAllInVain) {
  Program keeper = computer_.start("keeper");
  keeper.waitForOutput("keeps them");
  const DWORD start = GetTickCount();
  constexpr DWORD kPrograms = 10, kPatience = 2000;
  for (DWORD i = 0; i < kPrograms; ++i)
    EXPECT_EQ(computer_.start("beginner " + std::to_string(i)).wait(), 0u);
  EXPECT_LT(GetTickCount() - start, kPrograms * kPatience);
}

}  // namespace
