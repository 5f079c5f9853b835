#include <gtest/gtest.h>
#include <windows.h>

#include <set>
#include <string>

namespace {

std::string message(DWORD code, DWORD language = 1033, DWORD size = 256) {
  char text[256];
  SetLastError(0);
  DWORD length = FormatMessageA(FORMAT_MESSAGE_FROM_SYSTEM | FORMAT_MESSAGE_IGNORE_INSERTS, nullptr, code,
                                language, text, size, nullptr);
  return length ? std::string(text, length) : "failed with " + std::to_string(GetLastError());
}

TEST(SystemMessage, EachCodeThatTheSystemAnswersHasItsOwnSentence) {
  std::set<std::string> seen;
  for (DWORD code :
       {0,    1,    2,    3,    5,    6,    8,    14,   21,   22,   29,   31,   50,   52,   67,   87,
        122,  126,  127,  170,  183,  234,  258,  259,  288,  298,  995,  996,  997,  1016, 1018, 1053,
        1060, 1062, 1063, 1072, 1073, 1114, 1117, 1168, 1222, 1223, 1241, 1325, 1332, 1359, 1400, 1407,
        1410, 1411, 1412, 1460, 1629, 1722, 1726, 1780, 1783, 1784, 1796, 1813, 3006}) {
    std::string text = message(code);
    EXPECT_TRUE(text.ends_with(".\r\n")) << code << ": " << text;
    EXPECT_TRUE(seen.insert(text).second) << code << ": " << text;
  }
  EXPECT_EQ(message(0x800706BA), message(1722));
  EXPECT_TRUE(message(0x80040154).ends_with(".\r\n"));
}

TEST(SystemMessage, FailuresHaveTheirCode) {
  EXPECT_EQ(message(123456), "failed with 317");
  EXPECT_EQ(message(2, 1031), "failed with 317");
  auto length = static_cast<DWORD>(message(2).size());
  EXPECT_EQ(message(2, 1033, length), "failed with 122");
  EXPECT_EQ(message(2, 1033, length + 1), message(2));
}

}  // namespace
