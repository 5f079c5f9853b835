#include <gtest/gtest.h>
#include <wincon.h>

#include "platform/computer/TestProgram.h"

using platform::Computer;
using platform::Program;

TEST_PROGRAM(asks) {
  HANDLE input = GetStdHandle(STD_INPUT_HANDLE);
  DWORD mode, size;
  if (!GetConsoleMode(input, &mode)) return GetLastError();
  for (char line[80]; ReadConsoleA(input, line, sizeof line, &size, nullptr) && size > 0;)
    printf("(%.*s)", static_cast<int>(size), line);
  return 0;
}

TEST(Console, GivesWhatIsTypedLineByLine) {
  Program program = Computer::own().startAtTerminal("asks");
  program.tell("one\ntwo\n\x04");
  EXPECT_EQ(program.wait(), 0u);
  EXPECT_EQ(program.output(), "(one\n)(two\n)");
  EXPECT_EQ(Computer::own().start("asks").wait(), ERROR_INVALID_HANDLE);
}
