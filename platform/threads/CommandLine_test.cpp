/*
 * Checks splitWords on blanks, quotes and runs of backslashes before a quote.
 */
#include "platform/threads/CommandLine.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST(CommandLine, SplitsLikeEveryWindowsProgram) {
  EXPECT_THAT(platform::splitWords(R"(  "a b c"  d e )"), ElementsAre("a b c", "d", "e"));
  EXPECT_THAT(platform::splitWords(R"("ab\"c" "\\" d)"), ElementsAre("ab\"c", "\\", "d"));
  EXPECT_THAT(platform::splitWords(R"(a\\\b d"e f"g h)"), ElementsAre("a\\\\\\b", "de fg", "h"));
  EXPECT_THAT(platform::splitWords(R"(a\\\"b c d)"), ElementsAre("a\\\"b", "c", "d"));
  EXPECT_THAT(platform::splitWords(R"(a\\\\"b c" d "")"), ElementsAre("a\\\\b c", "d", ""));
  // The backslash makes the second quote a character, so the first is never closed and the blank
  // stays in the word.
  EXPECT_THAT(platform::splitWords(R"("C:\dir\" x)"), ElementsAre("C:\\dir\" x"));
}
