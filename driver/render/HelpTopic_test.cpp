/*
 * Runs showHelpTopic as a program on three differently set up computers and compares what the help
 * was asked for, including the way through WinHelpA when nobody is at the console.
 */
#include "driver/render/HelpTopic.h"

#include <gtest/gtest.h>

#include "platform/computer/TestProgram.h"

namespace kiv {
namespace {

using platform::Computer;

TEST_PROGRAM(needsHelp) {
  showHelpTopic(nullptr, 1205);
  return 0;
}

TEST(HelpTopic, IsShownToWhoeverCanSeeIt) {
  Computer::own().deliver("programs/winhlp32.exe", "../winhlp32.exe");
  for (const auto& [computer, expected] : {std::pair{"version=5.1", "-n1205 -wmain2 C:\\rendNOTE.HLP\r\n"},
                                           {"version=5.0", "-n1205 -wmain2 C:\\rendNOTE.HLP\r\n"},
                                           {"version=5.1;console=nobody", "1 1205 C:\\rendNOTE.HLP\r\n"}}) {
    EXPECT_EQ(Computer::own().start("needsHelp", computer).wait(), 0u);
    // The help may write its file after needsHelp has ended, so the test looks again every 10 ms,
    // 6000 times or about a minute at most.
    for (int look = 0; look < 6000 && Computer::own().read("C:\\help.txt").empty(); ++look) Sleep(10);
    EXPECT_EQ(Computer::own().read("C:\\help.txt"), expected) << computer;
    DeleteFileA("C:\\help.txt");
  }
}

}  // namespace
}  // namespace kiv
