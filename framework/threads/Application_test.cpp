#include "framework/threads/Application.h"

#include <gtest/gtest.h>

#include "framework/base/Exception.h"
#include "framework/threads/Event.h"
#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"

TEST_PROGRAM(waits) {
  return kiv::Event(true, false, words.at(1)).wait(INFINITE) ? 7 : 8;
}

namespace kiv {
namespace {

TEST(Application, RunsBesideItsParent) {
  platform::TestProgram::install("C:\\WINDOWS\\system32\\waits.exe");
  Event end(true, false, "end");
  Application child("waits end");
  EXPECT_FALSE(child.isRunning());
  EXPECT_TRUE(child.setPriority(64));
  child.run();
  EXPECT_TRUE(child.isRunning());
  EXPECT_TRUE(child.setPriority(NORMAL_PRIORITY_CLASS));
  EXPECT_FALSE(child.waitForExit(0));
  end.set();
  EXPECT_TRUE(child.waitForExit(INFINITE));
  EXPECT_FALSE(child.isRunning());
  DWORD code;
  EXPECT_TRUE(child.getExitCode(code));
  EXPECT_EQ(code, 7u);

  platform::Computer::own().setClockSpeed(100);
  DWORD before = GetTickCount();
  child.start();
  EXPECT_GE(GetTickCount() - before, 5000u) << "it looked for a program that runs";
}

TEST(Application, RaisesWhenThereIsNoSuchProgram) {
  try {
    Application("missing.exe -x").run();
    ADD_FAILURE();
  } catch (const Win32Exception& failure) {
    EXPECT_EQ(failure.getCode(), 2);
    EXPECT_EQ(failure.getMessage(), "Application::launch()");
  }
}

}  // namespace
}  // namespace kiv
