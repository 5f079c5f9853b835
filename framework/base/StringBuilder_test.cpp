/*
 * Pins down the exact text that StringBuilder, toHexString, hexToUShort and the two string
 * conversions give. Each test compares whole results, so a change in padding, letter case or the
 * handling of null shows at once.
 */
#include "framework/base/StringBuilder.h"

#include <gtest/gtest.h>

namespace kiv {
namespace {

TEST(StringBuilder, WritesEachKindInItsOwnForm) {
  const char* none = nullptr;
  auto address = reinterpret_cast<const void*>(0x12ab);
  // The plus binds tighter than the shifts, so ' ' and id= arrive as one std::string. The unsigned
  // char comes out as the number 200, not as a character, and the null text adds nothing.
  StringBuilder text = StringBuilder("handle=") << -7 << ' ' + std::string("id=") << 0x80000001u << " "
                                                << true << " " << static_cast<unsigned char>(200) << " "
                                                << uint16_t{65535} << " " << none << address << u" \u00e4";
  EXPECT_EQ(text.str(), "handle=-7 id=2147483649 true 200 65535 0x000012ab \xe4");
}

TEST(StringBuilder, WritesNumbersInARadix) {
  EXPECT_EQ(StringBuilder(-255, 16).str(), "-ff");
  EXPECT_EQ(StringBuilder(0x80070005u, 16).str(), "80070005");
  EXPECT_EQ(StringBuilder(INT32_MIN, 2).str(), "-1" + std::string(31, '0'));
  EXPECT_EQ(StringBuilder(FARPROC{}).str(), "");
}

TEST(HexString, HasTwoDigitsAByte) {
  const unsigned char bytes[] = {0x00, 0xAB, 0x10};
  EXPECT_EQ(toHexString(bytes, 3), "00ab10");
  EXPECT_EQ(toHexString(bytes, 3, true), "00 ab 10 ");
  EXPECT_EQ(toHexString(nullptr, 3), "");
  EXPECT_EQ(toHexString(bytes, -1), "");
}

TEST(HexString, IsReadAsAShort) {
  struct {
    const char* text;
    // The last four digits count: 12345 gives 0x2345. An empty text gives 0.
    int value;
  } cases[] = {{"0x04B8", 0x04B8}, {"04b8", 0x04B8}, {"x12AB", 0x12AB},
               {"12345", 0x2345},  {"0X10", 0x0010}, {"", 0}};
  for (auto& each : cases) EXPECT_EQ(hexToUShort(each.text), each.value) << each.text;
}

TEST(WideString, GoesThroughTheCodePageAndBack) {
  EXPECT_EQ(toWideString("T\xfcr \x80"), u"T\u00fcr \u20ac");
  EXPECT_EQ(toNarrowString(u"T\u00fcr \u20ac"), "T\xfcr \x80");
  // The NUL ends the text although the length 5 reaches past it.
  EXPECT_EQ(toWideString("ab\0cd", 5), u"ab");
  EXPECT_EQ(toWideString(nullptr, 5), u"");
  EXPECT_EQ(toNarrowString(u"\u4e2d"), "") << "the code page does not have it";
}

}  // namespace
}  // namespace kiv
