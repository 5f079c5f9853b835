/*
 * Runs the same three log calls with the log off and then at level 16, and compares the file with
 * what should be in it.
 */
#include "driver/render/DriverLog.h"

#include <gmock/gmock.h>

#include "platform/computer/Computer.h"
#include "platform/computer/TestKey.h"

namespace kiv {
namespace {

TEST(DriverLog, HasTheLinesThatTheRegistryAsksFor) {
  auto logWith = [](char threshold) {
    // The value is stored with its lowest byte first, so these four bytes are the threshold
    // itself.
    TestKey("SOFTWARE\\Quenlor").set("DriverLog", {threshold, 0, 0, 0}, REG_DWORD);
    DriverLog::readThreshold();
    driverLog(kLogDriverFailures, "failed RC ", 47);
    // Logs its entry here and its exit when the lambda ends, thus after the long line.
    DriverLogScope scope("PAGE:DrvStartPage() -- ");
    driverLog(kLogDriverFailures, std::string(300, 'x'));
  };
  auto read = [] { return platform::Computer::own().read("C:\\rendprint.log"); };
  logWith(0);
  EXPECT_EQ(read(), "");
  logWith(16);
  const std::string time = "dr - [0-9]+:[0-9]+:[0-9]+:[0-9]+ - ";
  EXPECT_THAT(read(),
              testing::MatchesRegex(time + "failed RC 47\n" + time + "PAGE:DrvStartPage\\(\\) -- entry\n" +
                                    time + "x+" + time + "PAGE:DrvStartPage\\(\\) -- exit\n"));
  // The buffer of 260 keeps one for the final zero. The cut line has no line feed, so the exit
  // follows it directly.
  EXPECT_EQ(read().rfind("dr - ") - read().find('\n', read().find("entry")) - 1, 259u) << "one line at most";
  TestKey key("SOFTWARE\\Quenlor");
  RegDeleteValueA(key, "DriverLog");
}

}  // namespace
}  // namespace kiv
