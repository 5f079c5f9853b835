/*
 * Starts real programs through CreateProcessA and WinExec, and checks how they are found, which
 * code comes back and what remains afterwards. Most tests install a test program under a Windows
 * path, start it with create and finish with endOf, which waits, reads the code and closes both
 * handles. A child that gets past endOf would leave descriptors open and spoil counts like that of
 * openFiles.
 */
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <windows.h>
#include <winuser.h>

#include <csignal>
#include <cstring>
#include <filesystem>

#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"

using platform::Computer;
using platform::TestProgram;
namespace fs = std::filesystem;

/// Ends at once with the hexadecimal code that it is given.
TEST_PROGRAM(ends) {
  return std::stoul(words.at(1), nullptr, 16);
}

namespace {

// Takes the line by value, since CreateProcessA wants it writable. After a failure the handles are
// null, and the cleared error shows that GetLastError speaks of this call.
PROCESS_INFORMATION create(std::string commandLine, DWORD flags = 0) {
  STARTUPINFOA startup{};
  startup.cb = sizeof startup;
  PROCESS_INFORMATION information{};
  SetLastError(0);
  CreateProcessA(nullptr, commandLine.data(), nullptr, nullptr, FALSE, flags, nullptr, nullptr, &startup,
                 &information);
  return information;
}

DWORD endOf(const PROCESS_INFORMATION& child) {
  DWORD code = 0;
  EXPECT_EQ(WaitForSingleObject(child.hProcess, INFINITE), WAIT_OBJECT_0);
  EXPECT_TRUE(GetExitCodeProcess(child.hProcess, &code));
  EXPECT_TRUE(CloseHandle(child.hThread));
  EXPECT_TRUE(CloseHandle(child.hProcess));
  return code;
}

// The descriptor of the iteration itself is counted too, but equally each time, so differences
// hold.
long openFiles() {
  return std::distance(fs::directory_iterator("/proc/self/fd"), {});
}

}  // namespace

TEST(Process, IsFoundByTheFirstWord) {
  TestProgram::install("C:\\My Tools\\ends.exe");
  TestProgram::install("C:\\WINDOWS\\system32\\ENDS.exe");
  // One program has a blank in its path, the other lies in the system directory. Unquoted, quoted,
  // in other case, with "..", without a path and after "start", each must receive the code as its
  // first argument.
  for (const char* program :
       {"C:\\My Tools\\ends", "\"C:\\My Tools\\ends.exe\"", "c:\\MY TOOLS\\..\\my tools\\Ends.EXE", "ends",
        "\"ends\"", "C:\\WINDOWS\\system32\\ends", "start ends"}) {
    auto child = create(program + std::string(" FEDCBA98 C:\\x"));
    ASSERT_TRUE(child.hProcess) << program << ": " << GetLastError();
    EXPECT_EQ(endOf(child), 0xFEDCBA98) << program;
  }
  // A quoted name ends at its quote, so "C:\My" is not lengthened by what follows. A folder is no
  // program, and a path into C:\WINDOWS is not tried in system32.
  for (const char* missing :
       {"", "\"\"", "ends2", "\"C:\\My\" Tools\\ends", "C:\\My Tools", "C:\\WINDOWS\\ends"}) {
    EXPECT_FALSE(create(missing).hProcess) << missing;
    EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND) << missing;
  }
}

TEST(Process, CodeIsReadableLongAfterTheEnd) {
  TestProgram::install("C:\\WINDOWS\\system32\\ends.exe");
  // Hexadecimal 427 is 1063. Its low 8 bits are only 39, so the whole number must have come by the
  // report file.
  auto child = create("ends 427");
  while (kill(child.dwProcessId, 0) == 0) Sleep(1);  // Linux has forgotten it
  EXPECT_EQ(endOf(child), 1063u);
}

TEST_PROGRAM(windowstool) {
  return 7;
}

TEST(Process, StartsFromTheWindowsDirectoryAndNeverFromHere) {
  EXPECT_EQ(WinExec("windowstool", SW_HIDE), ERROR_FILE_NOT_FOUND);
  TestProgram::install("C:\\windowstool.exe");
  EXPECT_EQ(WinExec("windowstool", SW_HIDE), ERROR_FILE_NOT_FOUND);
  TestProgram::install("C:\\WINDOWS\\windowstool.exe");
  EXPECT_GT(WinExec("windowstool", SW_HIDE), 31u);
  EXPECT_EQ(endOf(create("WindowsTool")), 7u);
}

TEST(Process, ManyLeaveNothingBehind) {
  TestProgram::install("C:\\WINDOWS\\system32\\ends.exe");
  long before = openFiles();
  int rounds = getenv("TEST_LONG") ? 50 : 3;
  // i grows by 20 per round: 3 rounds start 60 programs, 50 start 1000.
  for (DWORD i = 0; i < rounds * 20u; i += 20) {
    PROCESS_INFORMATION children[20];
    for (DWORD n = 0; n < 20; ++n) children[n] = create("ends " + std::to_string(n));
    for (auto& child : children) endOf(child);
  }
  EXPECT_EQ(openFiles(), before);
  // ECHILD means that no child is left at all, neither running nor waiting to be collected.
  EXPECT_TRUE(waitpid(-1, nullptr, WNOHANG) < 0 && errno == ECHILD) << "there are zombies";
}

TEST_PROGRAM(lasts) {
  // Whichever process comes first creates the named event, and the other opens the same one.
  WaitForSingleObject(CreateEventA(nullptr, TRUE, FALSE, "go"), INFINITE);
  fputs("complains", stderr);
  return 0;
}

TEST(Process, GoesOnByItselfWhenItsHandlesAreClosed) {
  TestProgram::install("C:\\WINDOWS\\system32\\lasts.exe");
  auto child = create("lasts", DETACHED_PROCESS);
  CloseHandle(child.hThread);
  CloseHandle(child.hProcess);
  // Zero says that the child exists and has not changed its state.
  EXPECT_EQ(waitpid(child.dwProcessId, nullptr, WNOHANG), 0) << "it has ended";
  // Manual reset, and held until the program is gone: the signal is not lost if it starts waiting
  // only later.
  HANDLE go = CreateEventA(nullptr, TRUE, FALSE, "go");
  SetEvent(go);
  while (kill(child.dwProcessId, 0) == 0) Sleep(1);
  CloseHandle(go);

  fs::path log = Computer::own().root() / "run/errors.log";
  // The log is appended to, so the exact size holds only if nothing else was in it. Removing it
  // keeps this text out of later checks.
  EXPECT_EQ(fs::file_size(log), strlen("complains"));
  fs::remove(log);
}
