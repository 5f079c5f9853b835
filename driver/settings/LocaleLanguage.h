#pragma once
#include <windows.h>

#include <optional>
#include <string>

namespace kiv {

/// What the product calls the language of a locale.
struct LocaleLanguage {
  LCID locale;
  const char* language;  // "ENGLISH"; stored files and resources name some in this product's own spelling
  int number;            // as web pages know it; no number of the system's

  /// "00000409"
  std::string text() const;
};

/// For a text of eight digits, in capitals or not. The product knows 106 locales.
std::optional<LocaleLanguage> findLocale(const std::string& text);
/// What the user has chosen; French when that is none of them.
LocaleLanguage getUserLocale();

}  // namespace kiv
