#pragma once
// Between the computer's 8-bit code page and UTF-16. The C locale plays no part in it.

#include "windef.h"

using LANGID = WORD;

constexpr UINT CP_ACP = 0;
constexpr UINT CP_UTF8 = 65001;

PLATFORM_API UINT WINAPI GetACP();
// The system's texts are English, and so are its users.
PLATFORM_API LANGID WINAPI GetSystemDefaultLangID();
PLATFORM_API LANGID WINAPI GetUserDefaultLangID();
/// A length of -1 means: up to and with the NUL. A size of 0 asks for the size needed.
PLATFORM_API int WINAPI MultiByteToWideChar(UINT codePage, DWORD flags, LPCSTR text, int length,
                                            LPWSTR buffer, int size);
PLATFORM_API int WINAPI WideCharToMultiByte(UINT codePage, DWORD flags, LPCWSTR text, int length,
                                            LPSTR buffer, int size, LPCSTR defaultChar,
                                            LPBOOL usedDefaultChar);
