// The help program at a display. Each F1 starts it once more.

#include <gtest/gtest.h>
#include <winuser.h>

#include <algorithm>
#include <fstream>

#include "platform/computer/Computer.h"
#include "platform/computer/Desk.h"
#include "platform/computer/TestDisplay.h"

namespace kiv {
namespace {

using platform::Computer;
using platform::Program;

struct HelpWindow : testing::Test {
  HelpWindow() {
    Computer::own().deliver("programs/winhlp32.exe", "../winhlp32.exe");
    std::ofstream(Computer::own().file("C:\\ink.hlp")) << "Ink [1]\nIt is wet.\nPaper [2]\nIt is dry.\n";
  }
  static Program ask(const std::string& topic) {
    return Computer::own().start("C:\\WINDOWS\\winhlp32.exe -n" + topic + " -wmain2 C:\\ink.hlp");
  }
  std::string shown() { return desk.window("Help").message(); }

  platform::TestDisplay display;
  platform::Desk desk;
};

TEST_F(HelpWindow, GivesWayToTheNextOne) {
  Program first = ask("1");
  EXPECT_EQ(shown(), "Ink\n\nIt is wet.");
  Program second = ask("2");
  // The second program posts WM_CLOSE to the first one's owner window, which ends its message box
  // and lets main() return 0.
  EXPECT_EQ(first.wait(), 0u);
  EXPECT_EQ(shown(), "Paper\n\nIt is dry.");
}

TEST_F(HelpWindow, IsOneAlsoWhenManyAskAtOnce) {
  std::vector<Program> all;
  for (int i = 0; i < 5; ++i) all.push_back(ask("1"));
  const auto isOver = [](Program& program) { return !program.isRunning(); };
  // The mutex lets one window stand at a time; the four that gave way are over, and Enter closes
  // the fifth.
  desk.until([&] { return std::ranges::count_if(all, isOver) == 4; });
  desk.window("Help").key("Enter");
  for (Program& program : all) EXPECT_EQ(program.wait(), 0u);
}

TEST_F(HelpWindow, DoesNotWaitForOneThatHangs) {
  Program first = ask("1");
  shown();
  // It has to show its window first: halted, it keeps the mutex and answers no WM_CLOSE, so the
  // second gives up after 20 waits of 100 ms, about two seconds.
  first.halt();
  Program second = ask("2");
  desk.until([&] { return FindWindowA("#32770", "Help") != nullptr; });
  EXPECT_TRUE(second.isRunning());
}

TEST_F(HelpWindow, StaysWhereSomebodyElseSits) {
  Program first = ask("1");
  shown();
  platform::TestDisplay there;
  // takePlace() puts DISPLAY into the name, so at another display it finds neither the first
  // window nor its mutex.
  Program second = ask("2");
  desk.until([&] { return shown() == "Paper\n\nIt is dry."; });
  EXPECT_TRUE(first.isRunning());
}

}  // namespace
}  // namespace kiv
