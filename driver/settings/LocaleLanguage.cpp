#include "driver/settings/LocaleLanguage.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <initializer_list>

#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {
namespace {

constexpr struct {
  const char* language;
  int number;
  std::initializer_list<LCID> locales;
} kLanguages[] = {
    {"ENGLISH", 0, {0x409, 0x809, 0x1009, 0x1409, 0xC09, 0x1C09, 0x2009, 0x2409, 0x2809, 0x2C09, 0x1809}},
    {"FRENCH", 1, {0x40C, 0x80C, 0x100C, 0xC0C, 0x140C}},
    {"GERMAN", 2, {0x407, 0x807, 0xC07, 0x1007, 0x1407}},
    {"ITALIAN", 3, {0x410, 0x810}},
    {"SPANISH",
     4,
     {0x80A, 0x40A, 0x100A, 0x140A, 0x180A, 0x1C0A, 0x200A, 0x240A, 0x280A, 0x2C0A, 0x300A, 0x340A, 0x380A,
      0x3C0A, 0x400A, 0x440A, 0x480A, 0x4C0A, 0x500A}},
    {"DANISH", 5, {0x406}},
    {"NORWEGAN", 6, {0x414}},
    {"DUTCH", 7, {0x413, 0x813}},
    {"SWEDISH", 8, {0x41D, 0x81D}},
    {"FINNISH", 9, {0x40B}},
    {"PORTBRZL", 10, {0x816}},
    {"JAPANESE", 12, {0x411}},
    {"CHI_SIMP", 13, {0x804, 0x1004}},
    {"CHI_TRAD", 14, {0xC04, 0x404, 0x1404}},
    {"CZECH", 15, {0x405}},
    {"GREEK", 16, {0x408}},
    {"HUNGARAN", 17, {0x40E}},
    {"ICELANDIC", 18, {0x40F}},
    {"KOREAN", 19, {0x412, 0x812}},
    {"POLISH", 20, {0x415}},
    {"PORTBRZL", 21, {0x416}},
    {"RUSSIAN", 22, {0x419}},
    {"SLOVAK", 23, {0x41B}},
    {"TURKISH", 24, {0x41F}},
    {"VIETNAMESE", 25, {0x42A}},
    {"UKRAINIAN", 26, {0x422}},
    {"THAI", 27, {0x41E}},
    {"SPANISH", 28, {0xC0A}},
    {"SLOVENIAN", 29, {0x424}},
    {"SERBIAN_LATIN", 30, {0x81A}},
    {"SERBIAN_CYRILLIC", 31, {0xC1A}},
    {"ROMANIAN", 32, {0x418}},
    {"LITHUANIAN", 33, {0x427}},
    {"LATVIAN", 34, {0x426}},
    {"INDONESIAN", 35, {0x421}},
    {"FAEROESE", 36, {0x438}},
    {"ESTONIAN", 37, {0x425}},
    {"CROATIAN", 38, {0x41A}},
    {"CATALAN", 39, {0x403}},
    {"BULGARIAN", 40, {0x402}},
    {"BELARUSIAN", 41, {0x423}},
    {"BASQUE", 42, {0x42D}},
    {"ALBANIAN", 43, {0x41C}},
    {"AFRIKAANS", 44, {0x436}},
    {"NORWEGAN", 45, {0x814}},
    {"HEBREW", 46, {0x40D}},
    {"ARABIC",
     47,
     {0x401, 0x801, 0xC01, 0x1001, 0x1401, 0x1801, 0x1C01, 0x2001, 0x2401, 0x2801, 0x2C01, 0x3001, 0x3401,
      0x3801, 0x3C01, 0x4001}},
    {"MACEDONIA", 48, {0x42F}},
};

constexpr size_t kTextLength = 8;

std::string readUserLocale() try {
  std::string text;
  RegistryKey("Control Panel\\International", false, HKEY_CURRENT_USER).getValue("Locale", text);
  return text;
} catch (const Exception&) {
  return "";
}

}  // namespace

std::string LocaleLanguage::text() const {
  char text[kTextLength + 1];
  std::snprintf(text, sizeof text, "%08X", locale);
  return text;
}

std::optional<LocaleLanguage> findLocale(const std::string& text) {
  if (text.size() != kTextLength ||
      !std::ranges::all_of(text, [](unsigned char c) { return std::isxdigit(c); }))
    return {};
  const LCID locale = static_cast<LCID>(std::stoul(text, nullptr, 16));
  for (const auto& row : kLanguages)
    if (std::ranges::find(row.locales, locale) != row.locales.end())
      return LocaleLanguage{locale, row.language, row.number};
  return {};
}

LocaleLanguage getUserLocale() {
  std::string text = readUserLocale();
  if (text.size() < kTextLength) text.insert(0, kTextLength - text.size(), '0');
  return findLocale(text).value_or(LocaleLanguage{0x40C, "FRENCH", 1});
}

}  // namespace kiv
