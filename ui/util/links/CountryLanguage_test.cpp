/*
 * Checks the decimal text of language numbers, with both Spanish ones, text that is no number and
 * one too long for the buffer.
 */
#include "ui/util/links/CountryLanguage.h"

#include <gtest/gtest.h>

namespace kiv {
namespace {

TEST(DecimalLangID, TakesModernSpanishForTheTraditionalOne) {
  constexpr struct {
    const char *hexadecimal, *decimal;
  } kCases[] = {
      {"0409", "1033"}, {"0C0A", "1034"}, {"40A", "1034"}, {"none", "0"}, {"80000000", "-214748364"}};
  for (const auto& known : kCases) {
    // -2147483648 needs 12 characters with its NUL, so its last digit is lost.
    char decimal[11];
    GetDecimalLangID(known.hexadecimal, decimal);
    EXPECT_STREQ(decimal, known.decimal) << known.hexadecimal;
  }
}

}  // namespace
}  // namespace kiv
