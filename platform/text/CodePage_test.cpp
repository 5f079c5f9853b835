#include <gtest/gtest.h>
#include <windows.h>

#include <clocale>
#include <string>

#include "platform/computer/TestKey.h"

namespace {

std::u16string wide(UINT codePage, const std::string& text) {
  std::u16string buffer(text.size(), u'\0');
  int size = static_cast<int>(buffer.size());
  buffer.resize(MultiByteToWideChar(codePage, 0, text.data(), size, buffer.data(), size));
  return buffer;
}
std::string narrow(UINT codePage, const std::u16string& text) {
  std::string buffer(3 * text.size(), '\0');
  int length = static_cast<int>(text.size()), size = static_cast<int>(buffer.size());
  buffer.resize(WideCharToMultiByte(codePage, 0, text.data(), length, buffer.data(), size, nullptr, nullptr));
  return buffer;
}

std::string throughRegistry(const std::string& text) {
  TestKey key("Software\\" + text);
  key.set(text, text);
  return key.get(text);
}
std::string throughFile(const std::string& text) {
  HANDLE file = CreateFileA(("C:\\" + text).c_str(), GENERIC_READ | GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS,
                            0, nullptr);
  char read[64] = "";
  DWORD done = 0;
  WriteFile(file, text.data(), static_cast<DWORD>(text.size()), &done, nullptr);
  SetFilePointer(file, 0, nullptr, FILE_BEGIN);
  ReadFile(file, read, sizeof(read), &done, nullptr);
  CloseHandle(file);
  return std::string(read, done);
}

TEST(CodePage, TextsAreTheSameUnderEveryLocale) {
  std::string bytes;
  for (int c = 1; c < 256; ++c) bytes += static_cast<char>(c);
  const std::string port = "\x80 B\xFCro \x9F";
  for (const char* locale : {"C", "C.UTF-8", "de_DE.UTF-8"}) {
    setlocale(LC_ALL, locale);  // one that is not installed changes nothing
    EXPECT_EQ(narrow(CP_ACP, wide(CP_ACP, bytes)), bytes) << locale;
    EXPECT_EQ(wide(CP_ACP, throughFile(throughRegistry(port))), u"\u20AC B\u00FCro \u0178") << locale;
  }
  setlocale(LC_ALL, "C");
}

TEST(CodePage, Utf8) {
  struct {
    std::string utf8;
    std::u16string text;
  } const kSame[] = {{"B\u00FCro \u20AC", u"B\u00FCro \u20AC"}, {"\U0001F5A8!", u"\U0001F5A8!"}};
  for (auto& text : kSame) {
    EXPECT_EQ(wide(CP_UTF8, text.utf8), text.text);
    EXPECT_EQ(narrow(CP_UTF8, text.text), text.utf8);
  }
  for (std::string damaged : {"\xFC", "\xC3", "\xC0\xAF", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xE2\x82"})
    EXPECT_EQ(wide(CP_UTF8, damaged + "/"), std::u16string(damaged.size(), u'\uFFFD') + u"/");
  EXPECT_EQ(narrow(CP_UTF8, {0xD83D, u'/'}), "\uFFFD/") << "half a pair";
}

TEST(CodePage, CharactersItLacksBecomeTheDefaultOne) {
  char text[4] = "";
  BOOL used = FALSE;
  EXPECT_EQ(WideCharToMultiByte(CP_ACP, 0, u"\u0416?a", -1, text, 4, "_", &used), 4);
  EXPECT_STREQ(text, "_?a");
  EXPECT_TRUE(used);
  EXPECT_EQ(WideCharToMultiByte(CP_ACP, 0, u"?a", -1, text, 4, "_", &used), 3);
  EXPECT_FALSE(used) << "a question mark of its own";
}

TEST(CodePage, SizesAndCodes) {
  WCHAR text[4];
  EXPECT_EQ(MultiByteToWideChar(GetACP(), 0, "abc", -1, nullptr, 0), 4) << "with the NUL";
  EXPECT_EQ(MultiByteToWideChar(GetACP(), 0, "abc", 3, text, 4), 3) << "without";
  struct {
    UINT page;
    DWORD flags;
    const char* text;
    int length, size;
    DWORD code;
  } const kCases[] = {
      {CP_ACP, 0, "abc", -1, 3, ERROR_INSUFFICIENT_BUFFER},
      {CP_ACP, 0, nullptr, -1, 4, ERROR_INVALID_PARAMETER},
      {CP_ACP, 0, "abc", 0, 4, ERROR_INVALID_PARAMETER},
      {932, 0, "abc", -1, 4, ERROR_INVALID_PARAMETER},
      {CP_ACP, 0x100, "abc", -1, 4, ERROR_INVALID_FLAGS},
  };
  for (auto& c : kCases) {
    SetLastError(0);
    EXPECT_EQ(MultiByteToWideChar(c.page, c.flags, c.text, c.length, text, c.size), 0);
    EXPECT_EQ(GetLastError(), c.code);
  }
}

}  // namespace
