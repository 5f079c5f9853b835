/*
 * Hands the user's locale and language, and a language number in decimal, to callers that bring
 * their own character buffers.
 */
#include "ui/util/links/CountryLanguage.h"

#include <cstdio>
#include <cstring>

#include "driver/settings/LocaleLanguage.h"

namespace kiv {

int Get32CountryLanguage(char* locale, char* language) {
  const LocaleLanguage user = getUserLocale();
  std::strcpy(locale, user.text().c_str());
  std::strcpy(language, user.language);
  return user.number;
}

void GetDecimalLangID(const char* hexadecimal, char* decimal) {
  constexpr unsigned kModernSpanish = 0xC0A, kTraditionalSpanish = 0x40A;
  constexpr size_t kSize = 11;
  // Stays 0 when sscanf() finds no hexadecimal digits.
  unsigned id = 0;
  std::sscanf(hexadecimal, "%x", &id);
  // Ten characters and the NUL fit; snprintf() cuts off a longer number.
  std::snprintf(decimal, kSize, "%d", static_cast<int>(id == kModernSpanish ? kTraditionalSpanish : id));
}

}  // namespace kiv
