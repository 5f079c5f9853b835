#include "tools/common/CommandLine.h"

#include <gtest/gtest.h>

namespace kiv {

TEST(CommandLine, FindsWhatFollowsASwitch) {
  const struct {
    const char *line, *option, *argument;
  } cases[] = {
      {"/install /N C:\\HAND.INI", "/n", "c:\\hand.ini"},
      {"/n=a.ini /install", "/n", "a.ini"},
      {"/n C:\\My Files\\a.ini", "/n", "c:\\my"},
      {"/name /n a.ini", "/n ", "a.ini"},
      {"/name /port Demo_P1 /n a.ini", "/port", "demo_p1"},
      {"/n  a.ini", "/n", ""},
      {"/install /n", "/n", ""},
      {"/install /n ", "/n ", ""},
      {"/install", "/n", ""},
  };
  for (auto& [line, option, argument] : cases)
    EXPECT_EQ(CommandLine(line).getArgument(option), argument) << line;
}

}  // namespace kiv
