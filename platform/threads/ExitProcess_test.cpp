/*
 * Runs small programs to see how they end: one returns while another thread blocks on stdin, one
 * is killed.
 */
#include <gtest/gtest.h>
#include <windows.h>

#include <fstream>

#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"

using platform::Computer;
using platform::Program;

TEST_PROGRAM(leaves) {
  // Its output would betray that static destructors ran; the test expects none.
  static struct Late {
    ~Late() { puts("destroyed"); }
  } late;
  CreateThread(
      nullptr, 0, [](LPVOID) -> DWORD { return static_cast<DWORD>(fgetc(stdin)); }, nullptr, 0, nullptr);
  // Success means that the thread is not reading yet, so the lock is given back and tried again.
  while (ftrylockfile(stdin) == 0) {
    funlockfile(stdin);
    Sleep(1);
  }  // now the thread holds it for ever
  // Never closed here: the text arrives only if the ending flushes open streams.
  fputs("kept", fopen(words[1].c_str(), "w"));
  return 0xFEDCBA98;
}

TEST_PROGRAM(stays) {
  Sleep(INFINITE);
  return 0;
}

TEST(ExitProcess, EndsAProgramThatReturnsWhileOtherThreadsLive) {
  auto file = Computer::own().root() / "written";
  Program program = Computer::own().start("leaves " + file.string());
  EXPECT_EQ(program.wait(), 0xFEDCBA98);
  EXPECT_EQ(program.output(), "");
  std::string written;
  std::ifstream(file) >> written;
  EXPECT_EQ(written, "kept");
}

TEST(ExitProcess, KilledProgramsShowTheirSignal) {
  Program program = Computer::own().start("stays");
  program.kill();
  EXPECT_EQ(program.wait(), 128u + SIGKILL);
}
