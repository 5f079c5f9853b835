#include "framework/base/Exception.h"

#include <gtest/gtest.h>

namespace kiv {
namespace {

TEST(Exception, TellsPlaceMessageAndCode) {
  EXPECT_EQ(Exception("no name", 0).toString(), "no name");
  EXPECT_EQ(Exception("refused", -5, "Mutex", 41).toString(), "file:Mutex:41: refused: -5");
  EXPECT_EQ(Win32Exception("no name", 0, "Mutex", 0).toString(), "file:Mutex:0: no name");
  EXPECT_EQ(Win32Exception("open", 2).toString(), "open: Win32(2) " + getSystemMessage(2));
  EXPECT_EQ(Win32Exception("x", 123456).getDescription(), "Win32(123456) Error getting message:317");
}

TEST(Exception, HasTheSystemsSentenceInOneLine) {
  std::string text = getSystemMessage(ERROR_FILE_NOT_FOUND);
  EXPECT_GT(text.size(), 10u);
  EXPECT_EQ(text.find_first_of("\r\n"), text.npos);
}

TEST(Exception, NamesTheRaisersFileAndLine) {
  SetLastError(ERROR_ACCESS_DENIED);
  try {
    throwLastError("refused");
  } catch (const Win32Exception& failure) {
    std::string place = "file:Exception_test:" + std::to_string(__LINE__ - 2) + ": refused: Win32(5) ";
    EXPECT_EQ(failure.toString().substr(0, place.size()), place);
  }
}

TEST(Guard, AnswersEveryFailureWithACode) {
  struct {
    int expected;
    void (*work)();
  } cases[] = {{0, [] {}},
               {5, [] { throw Win32Exception("refused", 5); }},
               {1359, [] { throw Exception("without a code", 0); }},
               {1359, [] { throw "a plain text"; }}};
  for (auto& each : cases) EXPECT_EQ(guard(each.work), each.expected);
  EXPECT_EQ(guard([] { return 22; }), 22);
}

}  // namespace
}  // namespace kiv
