#include "platform/computer/Computer.h"

#include <gmock/gmock.h>
#include <windows.h>

#include <csignal>
#include <fstream>
#include <iterator>

#include "platform/computer/FullDisk.h"
#include "platform/computer/TestProgram.h"

using platform::Computer;
using platform::Program;
using platform::TestProgram;

namespace {

std::string contentOf(const std::filesystem::path& path) {
  std::ifstream file(path);
  return std::string(std::istreambuf_iterator<char>(file), {});
}

DWORD majorVersion() {
  OSVERSIONINFOA version{};
  version.dwOSVersionInfoSize = sizeof version;
  EXPECT_TRUE(GetVersionExA(&version));
  return version.dwMajorVersion * 100 + version.dwMinorVersion;
}

}  // namespace

TEST_PROGRAM(tenant) {
  CreateMutexA(nullptr, FALSE, "QNLOG_vr__.log");
  puts(GetLastError() == ERROR_ALREADY_EXISTS ? "shares the mutex" : "has the mutex");
  DWORD done;
  HANDLE log =
      CreateFileA("C:\\vr__.log", GENERIC_WRITE, 0, nullptr, OPEN_ALWAYS, FILE_ATTRIBUTE_NORMAL, nullptr);
  SetFilePointer(log, 0, nullptr, FILE_END);
  WriteFile(log, words[1].data(), static_cast<DWORD>(words[1].size()), &done, nullptr);
  CloseHandle(log);
  puts("stays");
  Sleep(INFINITE);
  return 0;
}

TEST(Computer, HasNoContactWithItsNeighbour) {
  Computer here, there;
  Program first = here.start("tenant a"), stranger = there.start("tenant b");
  first.waitForOutput("stays");
  stranger.waitForOutput("stays");
  Program second = here.start("tenant c");
  second.waitForOutput("stays");

  EXPECT_EQ(first.output(), "has the mutex\nstays\n");
  EXPECT_EQ(second.output(), "shares the mutex\nstays\n");
  EXPECT_EQ(stranger.output(), "has the mutex\nstays\n");
  EXPECT_EQ(contentOf(here.file("c:\\VR__.LOG")), "ac");
  EXPECT_EQ(contentOf(there.file("c:\\VR__.LOG")), "b");
}

TEST_PROGRAM(version) {
  return majorVersion();
}

TEST(Computer, SettingsHoldForProgramsThatStart) {
  Computer computer;
  EXPECT_EQ(computer.start("version").wait(), 501u);
  computer.set("version", "5.2");
  computer.set("version", "5.0");
  EXPECT_EQ(computer.start("version").wait(), 500u);
  EXPECT_EQ(computer.start("version", "version=98;name=OLD").wait(), 410u);
}

TEST(Computer, StaysAsItWasWhenTheDiskIsFullAndSaysThat) {
  Computer computer;
  computer.set("version", "5.0");
  {
    const platform::FullDisk disk(GetCurrentProcessId(), 4);
    EXPECT_THROW(computer.set("name", "OLD"), std::system_error);
    EXPECT_THAT([&] { computer.install("regedit.exe", "tool.exe"); },
                testing::ThrowsMessage<std::system_error>(testing::HasSubstr("File too large")));
  }
  EXPECT_EQ(computer.start("version").wait(), 500u);
  EXPECT_TRUE(std::filesystem::is_empty(computer.file("C:\\WINDOWS\\system32")));
}

TEST(ComputerOn98, IsTheTestsOwn) {
  EXPECT_EQ(majorVersion(), 410u);
  EXPECT_EQ(Computer::own().start("version").wait(), 410u);
}

TEST(Computer, RegistryTextIsThereForThisProcessToo) {
  HKEY key;
  std::string path = "SOFTWARE\\Fixture";
  ASSERT_EQ(RegOpenKeyExA(HKEY_LOCAL_MACHINE, path.c_str(), 0, KEY_READ, &key), LONG{ERROR_FILE_NOT_FOUND});
  Computer::own().importRegistry("REGEDIT4\n\n[HKEY_LOCAL_MACHINE\\" + path +
                                 "]\n\"Level\"=dword:00000007\n");
  ASSERT_EQ(RegOpenKeyExA(HKEY_LOCAL_MACHINE, path.c_str(), 0, KEY_READ, &key), LONG{ERROR_SUCCESS});
  DWORD value = 0, size = sizeof value;
  EXPECT_EQ(RegQueryValueExA(key, "Level", nullptr, nullptr, reinterpret_cast<LPBYTE>(&value), &size), 0);
  EXPECT_EQ(value, 7u);
  RegCloseKey(key);
  EXPECT_THROW(Computer::own().importRegistry("REGEDIT4\n[HKEY_LOCAL_MACHINE\\x]\n\"Level\"=dward:1\n"),
               std::runtime_error);
}

TEST_PROGRAM(sleeper) {
  DWORD start = GetTickCount();
  puts("sleeps");
  while (GetTickCount() - start < 3'600'000) Sleep(1);
  return 0;
}

TEST(Computer, ClockMovesForProgramsThatRun) {
  Computer computer;
  Program sleeper = computer.start("sleeper");
  sleeper.waitForOutput("sleeps");
  EXPECT_TRUE(sleeper.isRunning());
  computer.jumpClock(std::chrono::hours(1));
  EXPECT_EQ(sleeper.wait(), 0u);
}

TEST_PROGRAM(parent) {
  STARTUPINFOA startup{};
  PROCESS_INFORMATION child;
  std::string command = "sleeper";
  if (!CreateProcessA(nullptr, command.data(), nullptr, nullptr, FALSE, DETACHED_PROCESS, nullptr, nullptr,
                      &startup, &child))
    return 0;
  return child.dwProcessId;
}

TEST(Computer, LeavesNothingRunning) {
  pid_t left;
  std::filesystem::path root;
  {
    Computer computer;
    root = computer.root();
    TestProgram::install("C:\\WINDOWS\\system32\\sleeper.exe", computer);
    left = static_cast<pid_t>(computer.start("parent").wait());
    ASSERT_TRUE(left && kill(left, 0) == 0);
  }
  EXPECT_FALSE(std::filesystem::exists(root));
  EXPECT_FALSE(std::filesystem::exists("/proc/" + std::to_string(left) + "/exe"));
}
