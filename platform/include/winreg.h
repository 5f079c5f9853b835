#pragma once
// The registry: one tree for all processes and users of the computer. A change is visible to everybody when
// the call returns. Names are found without regard to case and kept as first written; values enumerate in the
// order of their creation. These functions return their code and leave the last error alone.

#include "winbase.h"

#define HKEY_CLASSES_ROOT (reinterpret_cast<HKEY>(static_cast<ULONG_PTR>(0x80000000)))
#define HKEY_CURRENT_USER (reinterpret_cast<HKEY>(static_cast<ULONG_PTR>(0x80000001)))
#define HKEY_LOCAL_MACHINE (reinterpret_cast<HKEY>(static_cast<ULONG_PTR>(0x80000002)))

constexpr DWORD REG_SZ = 1;
constexpr DWORD REG_BINARY = 3;
constexpr DWORD REG_DWORD = 4;
constexpr DWORD REG_MULTI_SZ = 7;
constexpr DWORD REG_OPTION_NON_VOLATILE = 0;
constexpr DWORD REG_CREATED_NEW_KEY = 1;
constexpr DWORD REG_OPENED_EXISTING_KEY = 2;

using REGSAM = DWORD;
constexpr REGSAM KEY_QUERY_VALUE = 0x1;
constexpr REGSAM KEY_SET_VALUE = 0x2;
constexpr REGSAM KEY_CREATE_SUB_KEY = 0x4;
constexpr REGSAM KEY_ENUMERATE_SUB_KEYS = 0x8;
constexpr REGSAM KEY_READ = 0x20019;
constexpr REGSAM KEY_WRITE = 0x20006;
constexpr REGSAM KEY_ALL_ACCESS = 0xF003F;

PLATFORM_API LONG WINAPI RegOpenKeyExA(HKEY key, LPCSTR path, DWORD options, REGSAM access, PHKEY result);
PLATFORM_API LONG WINAPI RegCreateKeyA(HKEY key, LPCSTR path, PHKEY result);
PLATFORM_API LONG WINAPI RegCreateKeyExA(HKEY key, LPCSTR path, DWORD reserved, LPSTR keyClass, DWORD options,
                                         REGSAM access, LPSECURITY_ATTRIBUTES security, PHKEY result,
                                         LPDWORD disposition);
PLATFORM_API LONG WINAPI RegCloseKey(HKEY key);
PLATFORM_API LONG WINAPI RegFlushKey(HKEY key);
PLATFORM_API LONG WINAPI RegDeleteKeyA(HKEY key, LPCSTR path);
PLATFORM_API LONG WINAPI RegQueryValueExA(HKEY key, LPCSTR name, LPDWORD reserved, LPDWORD type, LPBYTE data,
                                          LPDWORD size);
PLATFORM_API LONG WINAPI RegSetValueExA(HKEY key, LPCSTR name, DWORD reserved, DWORD type, const BYTE* data,
                                        DWORD size);
PLATFORM_API LONG WINAPI RegDeleteValueA(HKEY key, LPCSTR name);
PLATFORM_API LONG WINAPI RegEnumKeyA(HKEY key, DWORD index, LPSTR name, DWORD size);
/// Keys have neither a class nor a time here: the one is empty, the other 0.
PLATFORM_API LONG WINAPI RegEnumKeyExA(HKEY key, DWORD index, LPSTR name, LPDWORD size, LPDWORD reserved,
                                       LPSTR keyClass, LPDWORD classSize, FILETIME* lastWrite);
PLATFORM_API LONG WINAPI RegEnumValueA(HKEY key, DWORD index, LPSTR name, LPDWORD size, LPDWORD reserved,
                                       LPDWORD type, LPBYTE data, LPDWORD dataSize);
