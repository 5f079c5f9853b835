/*
 * Checks the Setup functions from outside: each test writes a file into the computer's own file
 * tree, opens it by its Windows path and looks at the texts or errors that come back. The helper
 * open() does the first two steps, line() collects a key with its fields, and read() fetches one
 * text while checking the rules for buffers on the way. All tests share one path, so each open()
 * replaces the file before it.
 */
#include <gmock/gmock.h>
#include <setupapi.h>

#include <fstream>
#include <string>
#include <vector>

#include "platform/computer/Computer.h"

using platform::Computer;
using testing::ElementsAre;
using Texts = std::vector<std::string>;

namespace {

constexpr char kPath[] = "C:\\WINDOWS\\test.inf";
const std::string kVersion = "[Version]\r\nSignature=\"$CHICAGO$\"\r\n";

// The stream is a temporary and closes at the end of its statement, so the text is on the disk
// before it is opened.
HINF open(const std::string& text, UINT* errorLine = nullptr) {
  std::ofstream(Computer::own().file(kPath), std::ios::binary) << text;
  return SetupOpenInfFileA(kPath, nullptr, INF_STYLE_WIN4, errorLine);
}

/// Reads a text as every caller does: first its size.
template <class Read>
std::string read(Read read) {
  // The size counts the closing zero: one byte less must fail, exactly that many must do, and both
  // calls must tell the same size.
  DWORD size = 0, again = 0;
  if (!read(nullptr, 0, &size)) return "no text";
  std::string text(size, '?');
  EXPECT_FALSE(read(text.data(), size - 1, &again));
  EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
  EXPECT_TRUE(read(text.data(), size, &again));
  EXPECT_EQ(size, again);
  // Through c_str() the closing zero is left behind.
  return text.c_str();
}

/// The key and the fields of the line of that key.
Texts line(HINF inf, const char* section, const char* key) {
  INFCONTEXT context;
  if (!SetupFindFirstLineA(inf, section, key, &context)) return {};
  Texts texts;
  for (DWORD i = 0; i <= SetupGetFieldCount(&context); ++i)
    texts.push_back(read([&](char* buffer, DWORD size, DWORD* needed) {
      return SetupGetStringFieldA(&context, i, buffer, size, needed);
    }));
  // One past the last field is an error, not an empty text.
  EXPECT_FALSE(SetupGetStringFieldA(&context, static_cast<DWORD>(texts.size()), nullptr, 0, nullptr));
  return texts;
}

}  // namespace

TEST(Inf, LineHasItsKeyAndFields) {
  // Longer than the 4096 characters that a replaced text may have, so that one use of it already
  // reaches the limit.
  const std::string kLong(5000, 'x');
  // Each text stands in [One]. A bare "key" is a field without a key, so nothing is found; an open
  // quote keeps its "\r", because blanks inside quotes count.
  struct {
    std::string text;
    Texts expected;
  } const kLines[] = {
      {"Key=one", {"Key", "one"}},
      {" KEY = one , two words ,, \"four\" \t; not five", {"KEY", "one", "two words", "", "four"}},
      {"key=\" a;b,c=d \",\"say \"\"no\"\"\",x\"; \"y", {"key", " a;b,c=d ", "say \"no\"", "x; y"}},
      {"key=a\\b\\c.exe,C:\\dir\\  ; and\r\n  more", {"key", "a\\b\\c.exe", "C:\\dirmore"}},
      {"key=\"C:\\dir\\\"\r\nnot=this", {"key", "C:\\dir\\"}},
      {"key=\"never ends, \r\nnot=this", {"key", "never ends, \r"}},
      {"key=%Name%,\"%name% %% %none%\",100%", {"key", "Vorn 580", "Vorn 580 % %none%", "100%"}},
      {"%name%=1\r\nkey=2", {"key", "2"}},
      {"key=a=b", {"key", "a=b"}},
      {"key=", {"key"}},
      {"key=\"\"", {"key", ""}},
      {"key=1\r\nkey=2", {"key", "1"}},
      {"other=1\r\n[More]\r\nkey=2\r\n[ONE]\r\nkey=3", {"key", "3"}},
      {"key=%long%%long%", {"key", std::string(4096, 'x')}},
      {"key", {}},
  };
  for (auto& c : kLines) {
    HINF inf = open(kVersion + "[One]\r\n" + c.text + "\r\n[Strings]\r\nname=\"Vorn 580\"\r\nlong=" + kLong);
    ASSERT_NE(inf, INVALID_HANDLE_VALUE) << c.text;
    // Section and key are asked for in another case than the file has them.
    EXPECT_EQ(line(inf, "one", "kEY"), c.expected) << c.text;
    SetupCloseInfFile(inf);
  }
}

TEST(Inf, LinesWithoutKeyAndWholeLines) {
  HINF inf =
      open(kVersion + "[Links]\r\n Status.lnk , \"a \"\"b\"\", c\" , C:\\x.exe\r\nkey = 1 , \" 2\"\r\n");
  // Without a key the first line is taken; it has none itself, so field 0 is empty.
  EXPECT_THAT(line(inf, "Links", nullptr), ElementsAre("", "Status.lnk", "a \"b\", c", "C:\\x.exe"));
  auto whole = [&](const char* key) {
    return read([&](char* buffer, DWORD size, DWORD* needed) {
      return SetupGetLineTextA(nullptr, inf, "Links", key, buffer, size, needed);
    });
  };
  // Blanks around the fields are gone, and quotes remain only where a comma or a quote needs them.
  EXPECT_EQ(whole(nullptr), "Status.lnk,\"a \"\"b\"\", c\",C:\\x.exe");
  EXPECT_EQ(whole("KEY"), "1,\" 2\"");
  EXPECT_EQ(whole("none"), "no text");
  EXPECT_EQ(GetLastError(), ERROR_LINE_NOT_FOUND);

  INFCONTEXT context;
  EXPECT_TRUE(SetupFindFirstLineA(inf, "links", nullptr, &context));
  // The context is the caller's own memory and may hold any number; one that the file does not
  // have must be refused.
  context.Line = 1000;
  EXPECT_EQ(SetupGetFieldCount(&context), 0u);
  EXPECT_FALSE(SetupGetStringFieldA(&context, 0, nullptr, 0, nullptr));
  // A good line again, so that what fails next can only be the closed handle.
  context.Line = 0;
  SetupCloseInfFile(inf);
  EXPECT_EQ(SetupGetFieldCount(&context), 0u);
  EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
}

TEST(Inf, MayBeInUtf16) {
  std::string text = "\xFF\xFE";
  // Each character becomes two bytes, the low one first. 0xFC is the same letter in UTF-16 and in
  // the code page, so it must come back unchanged.
  for (char c : kVersion + "[One]\r\nkey=B\xFCro") text += {c, '\0'};
  HINF inf = open(text);
  EXPECT_THAT(line(inf, "One", "key"), ElementsAre("key", "B\xFCro"));
  SetupCloseInfFile(inf);
}

TEST(Inf, RefusesWhatIsNoSuchFile) {
  struct {
    std::string text;
    DWORD code;
    UINT line;
  } const kTexts[] = {
      {"", ERROR_WRONG_INF_STYLE, 0},
      {"[Version]\r\nSignature=mine", ERROR_WRONG_INF_STYLE, 0},
      {"; nothing\r\n\r\nkey=1\r\n" + kVersion, ERROR_EXPECTED_SECTION_NAME, 3},
      {kVersion + "a=1,\\\r\n2\r\n[Open\r\n", ERROR_BAD_SECTION_NAME_LINE, 5},
      {kVersion + std::string(1 << 20, ';'), ERROR_FILE_TOO_LARGE, 0},
  };
  for (auto& c : kTexts) {
    // A number that no case expects, which shows that the call writes 0 as well.
    UINT errorLine = 99;
    EXPECT_EQ(open(c.text, &errorLine), INVALID_HANDLE_VALUE);
    EXPECT_EQ(GetLastError(), c.code);
    EXPECT_EQ(errorLine, c.line);
  }
  EXPECT_EQ(SetupOpenInfFileA("C:\\none.inf", nullptr, INF_STYLE_WIN4, nullptr), INVALID_HANDLE_VALUE);
  EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);
}
