#include <cstdlib>
#include <string>

#include "platform/base/LastError.h"
#include "platform/include/winnls.h"
#include "platform/include/winreg.h"
#include "platform/text/Countries.h"

using namespace platform;

namespace {

constexpr LANGID kEnglish = 0x409;

/// What the user has chosen; empty when it is gone.
std::string choice(const char* name) {
  HKEY key;
  if (RegOpenKeyExA(HKEY_CURRENT_USER, "Control Panel\\International", 0, KEY_READ, &key) != ERROR_SUCCESS)
    return "";
  char text[80] = "";
  DWORD size = sizeof text - 1;
  RegQueryValueExA(key, name, nullptr, nullptr, reinterpret_cast<BYTE*>(text), &size);
  RegCloseKey(key);
  return text;
}

}  // namespace

LANGID WINAPI GetSystemDefaultLangID() {
  return kEnglish;
}

LCID WINAPI GetUserDefaultLCID() {
  const auto chosen = static_cast<LCID>(std::strtoul(choice("Locale").c_str(), nullptr, 16));
  return chosen ? chosen : kEnglish;
}

LANGID WINAPI GetUserDefaultLangID() {
  return LOWORD(GetUserDefaultLCID());
}

int WINAPI GetLocaleInfoA(LCID locale, LCTYPE what, LPSTR buffer, int size) {
  const LCID user = GetUserDefaultLCID();
  if (locale == LOCALE_USER_DEFAULT || locale == LOCALE_SYSTEM_DEFAULT) locale = user;
  std::string text;
  what &= ~LOCALE_USE_CP_ACP;
  if (what == LOCALE_SCOUNTRY) {
    const char* country = countryOf(locale);
    if (!country) return fail(ERROR_INVALID_PARAMETER);
    text = country;
  } else if (what == LOCALE_ICOUNTRY || what == LOCALE_ILANGUAGE) {
    if (locale != user) return fail(ERROR_INVALID_PARAMETER);
    text = choice(what == LOCALE_ICOUNTRY ? "iCountry" : "Locale");
    if (what == LOCALE_ILANGUAGE && text.size() > 4) text.erase(0, text.size() - 4);
  } else {
    return fail(ERROR_INVALID_FLAGS);
  }
  const int length = static_cast<int>(text.size()) + 1;
  if (size == 0) return length;
  if (size < length) return fail(ERROR_INSUFFICIENT_BUFFER);
  text.copy(buffer, text.size());
  buffer[text.size()] = '\0';
  return length;
}
