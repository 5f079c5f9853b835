#pragma once
// Between the computer's 8-bit code page and UTF-16, in which the C locale plays no part; and what the user has chosen
// in the registry under "Control Panel\International".

#include "windef.h"

using LANGID = WORD;
using LCID = DWORD;
using LCTYPE = DWORD;

constexpr UINT CP_ACP = 0;
constexpr UINT CP_UTF8 = 65001;

PLATFORM_API UINT WINAPI GetACP();
/// The system's texts are English.
PLATFORM_API LANGID WINAPI GetSystemDefaultLangID();
PLATFORM_API LANGID WINAPI GetUserDefaultLangID();
constexpr LCID LOCALE_SYSTEM_DEFAULT = 0x800;
constexpr LCID LOCALE_USER_DEFAULT = 0x400;
PLATFORM_API LCID WINAPI GetUserDefaultLCID();
constexpr LCTYPE LOCALE_ILANGUAGE = 0x1;  // "0409"
constexpr LCTYPE LOCALE_ICOUNTRY = 0x5;   // as one dials it: "1"
constexpr LCTYPE LOCALE_SCOUNTRY = 0x6;   // "United States"
/// With one of the above: in the computer's code page, not in the locale's own.
constexpr LCTYPE LOCALE_USE_CP_ACP = 0x40000000;
/// All but the country's name only of the user's own locale. Answers the length with its NUL; a size of 0 asks for it.
PLATFORM_API int WINAPI GetLocaleInfoA(LCID locale, LCTYPE what, LPSTR buffer, int size);
/// A length of -1 means: up to and with the NUL. A size of 0 asks for the size needed.
PLATFORM_API int WINAPI MultiByteToWideChar(UINT codePage, DWORD flags, LPCSTR text, int length,
                                            LPWSTR buffer, int size);
PLATFORM_API int WINAPI WideCharToMultiByte(UINT codePage, DWORD flags, LPCWSTR text, int length,
                                            LPSTR buffer, int size, LPCSTR defaultChar,
                                            LPBOOL usedDefaultChar);
