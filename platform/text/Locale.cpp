#include <cstdlib>
#include <string>

#include "platform/base/LastError.h"
#include "platform/include/winnls.h"
#include "platform/include/winreg.h"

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
  if (locale != LOCALE_USER_DEFAULT && locale != LOCALE_SYSTEM_DEFAULT && locale != GetUserDefaultLCID())
    return fail(ERROR_INVALID_PARAMETER);
  if (what != LOCALE_ICOUNTRY && what != LOCALE_ILANGUAGE) return fail(ERROR_INVALID_FLAGS);
  const std::string language = choice("Locale");
  const std::string text = what == LOCALE_ICOUNTRY
                               ? choice("iCountry")
                               : language.substr(language.size() < 4 ? 0 : language.size() - 4);
  const int length = static_cast<int>(text.size()) + 1;
  if (size == 0) return length;
  if (size < length) return fail(ERROR_INSUFFICIENT_BUFFER);
  text.copy(buffer, text.size());
  buffer[text.size()] = '\0';
  return length;
}
