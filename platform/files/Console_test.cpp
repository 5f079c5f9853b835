/*
 * Runs small programs at an emulated terminal and judges them by output and exit code. One reads
 * its own console, and a pair has a detached child borrow the terminal of its parent.
 */
#include <gtest/gtest.h>
#include <wincon.h>

#include "platform/computer/TestProgram.h"

using platform::Computer;
using platform::Program;

TEST_PROGRAM(asks) {
  HANDLE input = GetStdHandle(STD_INPUT_HANDLE);
  DWORD mode, size;
  // Error codes become the exit code, so that the test sees why a program gave up.
  if (!GetConsoleMode(input, &mode)) return GetLastError();
  for (char line[80]; ReadConsoleA(input, line, sizeof line, &size, nullptr) && size > 0;)
    printf("(%.*s)", static_cast<int>(size), line);
  return 0;
}

TEST(Console, GivesWhatIsTypedLineByLine) {
  Program program = Computer::own().startAtTerminal("asks");
  // The last character is Ctrl-D, which ends the input: the next read gives 0 bytes and the loop
  // stops.
  program.tell("one\ntwo\n\x04");
  EXPECT_EQ(program.wait(), 0u);
  EXPECT_EQ(program.output(), "(one\n)(two\n)");
  EXPECT_EQ(Computer::own().start("asks").wait(), ERROR_INVALID_HANDLE);
}

TEST_PROGRAM(borrows) {
  if (!AttachConsole(ATTACH_PARENT_PROCESS)) return GetLastError();
  char line[80];
  DWORD size;
  ReadConsoleA(GetStdHandle(STD_INPUT_HANDLE), line, sizeof line, &size, nullptr);
  // The 1000 sets a successful read apart from an error code: "one" and its line end give 1004.
  return 1000 + size;
}

TEST_PROGRAM(lends) {
  char command[] = "borrows";
  STARTUPINFOA startup{};
  PROCESS_INFORMATION child{};
  DWORD code = 0;
  // Detached, the child starts without a console and has to borrow this one.
  CreateProcessA(nullptr, command, nullptr, nullptr, FALSE, DETACHED_PROCESS, nullptr, nullptr, &startup,
                 &child);
  puts("started");
  WaitForSingleObject(child.hProcess, INFINITE);
  GetExitCodeProcess(child.hProcess, &code);
  return code;
}

TEST(Console, IsLentToAProgramWithoutOneAsLongAsItsStarterLives) {
  Computer computer;
  platform::TestProgram::install("C:\\WINDOWS\\system32\\borrows.exe", computer);
  Program typedAt = computer.startAtTerminal("lends");
  typedAt.tell("one");
  EXPECT_EQ(typedAt.wait(), 1004u);
  // Without a terminal there is nothing to lend, and the child's code is passed on. Started
  // directly, "borrows" is refused before it looks at its parent.
  EXPECT_EQ(computer.start("lends").wait(), ERROR_INVALID_HANDLE);
  EXPECT_EQ(computer.start("borrows").wait(), ERROR_ACCESS_DENIED);

  Program killed = computer.startAtTerminal("lends");
  killed.waitForOutput("started");
  Sleep(100);  // for the other one to get to its question; it has to end in any case
  killed.kill();
  // The orphaned child must end by itself, though nobody types anything. This computer is the
  // test's own, so an empty list means that both are gone.
  for (DWORD start = GetTickCount(); !computer.getProcesses().empty(); Sleep(10))
    ASSERT_LT(GetTickCount() - start, 60000u);
}
