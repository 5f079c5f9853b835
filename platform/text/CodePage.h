#pragma once
// The computer's 8-bit code page, Windows-1252, and the ways from it to UTF-16 (wide texts) and to UTF-8
// (file names). The C locale plays no part: the same text means the same under LANG=C and de_DE.UTF-8.

#include <string>
#include <string_view>

#include "platform/base/Inner.h"
#include "platform/include/windef.h"

namespace platform {

constexpr UINT kCodePage = 1252;

// Nothing fails: what a form cannot say becomes '?' in the code page and U+FFFD in the others.
PLATFORM_INNER std::u16string toUtf16(std::string_view text);
PLATFORM_INNER std::string fromUtf16(std::u16string_view text);
PLATFORM_INNER std::string toUtf8(std::string_view text);
PLATFORM_INNER std::string fromUtf8(std::string_view utf8);

PLATFORM_INNER std::u16string utf8ToUtf16(std::string_view utf8);
std::string utf16ToUtf8(std::u16string_view text);

/// Names of keys, values, files and modules are the same when their folded forms are equal.
PLATFORM_INNER std::string foldCase(std::string_view text);
char foldCase(char character);

}  // namespace platform
