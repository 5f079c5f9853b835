#pragma once
// The layer's basic types. Widths are fixed: a DWORD that goes to a device, a file or the registry has
// four bytes on every machine. Handles and message parameters are as wide as a pointer.

#include <cstddef>
#include <cstdint>

#define PLATFORM_API extern "C" __attribute__((visibility("default")))
#define WINAPI
#define CALLBACK
#define APIENTRY WINAPI

// extern "C" __declspec(dllexport) marks an export of a module.
#define __declspec(kind) DECLSPEC_##kind
#define DECLSPEC_dllexport __attribute__((visibility("default")))

using BOOL = int32_t;
using BOOLEAN = uint8_t;
using BYTE = uint8_t;
using CHAR = char;
using UCHAR = uint8_t;
using SHORT = int16_t;
using WORD = uint16_t;
using USHORT = uint16_t;
using INT = int32_t;
using UINT = uint32_t;
using LONG = int32_t;
using ULONG = uint32_t;
using DWORD = uint32_t;
using LONGLONG = int64_t;
using ULONGLONG = uint64_t;
union LARGE_INTEGER {
  struct {
    DWORD LowPart;
    LONG HighPart;
  } u;
  LONGLONG QuadPart;
};
using PLARGE_INTEGER = LARGE_INTEGER*;
using HRESULT = int32_t;
using FLOAT = float;
using VOID = void;
using WCHAR = char16_t;

using INT_PTR = intptr_t;
using UINT_PTR = uintptr_t;
using LONG_PTR = intptr_t;
using ULONG_PTR = uintptr_t;
using DWORD_PTR = uintptr_t;
using SIZE_T = size_t;
using WPARAM = uintptr_t;
using LPARAM = intptr_t;
using LRESULT = intptr_t;

using PVOID = void*;
using LPVOID = void*;
using LPCVOID = const void*;
using LPBOOL = BOOL*;
using PBYTE = BYTE*;
using LPBYTE = BYTE*;
using LPWORD = WORD*;
using PLONG = LONG*;
using LPLONG = LONG*;
using PDWORD = DWORD*;
using LPDWORD = DWORD*;
using PHANDLE = void**;
using LPHANDLE = void**;
using LPSTR = char*;
using LPCSTR = const char*;
using LPWSTR = WCHAR*;
using LPCWSTR = const WCHAR*;

using HANDLE = void*;
using HLOCAL = void*;
struct HINSTANCE__;
using HINSTANCE = HINSTANCE__*;
using HMODULE = HINSTANCE;
struct HKEY__;
using HKEY = HKEY__*;
using PHKEY = HKEY*;
struct HWND__;
using HWND = HWND__*;
struct HMENU__;
using HMENU = HMENU__*;
struct HICON__;
using HICON = HICON__*;
using HCURSOR = HICON;
struct HDC__;
using HDC = HDC__*;
using HGDIOBJ = void*;  // any of the next six
struct HBITMAP__;
using HBITMAP = HBITMAP__*;
struct HBRUSH__;
using HBRUSH = HBRUSH__*;
struct HFONT__;
using HFONT = HFONT__*;
struct HPALETTE__;
using HPALETTE = HPALETTE__*;
struct HPEN__;
using HPEN = HPEN__*;
struct HRGN__;
using HRGN = HRGN__*;

/// Red lowest.
using COLORREF = DWORD;
using ATOM = WORD;

using FARPROC = INT_PTR(WINAPI*)();

#define INVALID_HANDLE_VALUE (reinterpret_cast<HANDLE>(static_cast<LONG_PTR>(-1)))

constexpr BOOL FALSE = 0;
constexpr BOOL TRUE = 1;
constexpr DWORD MAX_PATH = 260;
constexpr DWORD INFINITE = 0xFFFFFFFF;

struct GUID {
  DWORD Data1;
  WORD Data2;
  WORD Data3;
  BYTE Data4[8];

  bool operator==(const GUID&) const = default;
};
using IID = GUID;
using CLSID = GUID;
static_assert(sizeof(GUID) == 16);

/// Counts 100 nanoseconds from 1601 on.
struct FILETIME {
  DWORD dwLowDateTime;
  DWORD dwHighDateTime;
};

struct POINT {
  LONG x;
  LONG y;
};
using LPPOINT = POINT*;

struct SIZE {
  LONG cx;
  LONG cy;
};
using LPSIZE = SIZE*;

/// Right and bottom lie just outside.
struct RECT {
  LONG left;
  LONG top;
  LONG right;
  LONG bottom;
};
using LPRECT = RECT*;
using LPCRECT = const RECT*;

constexpr WORD LOWORD(uintptr_t value) {
  return static_cast<WORD>(value);
}
constexpr WORD HIWORD(uintptr_t value) {
  return static_cast<WORD>(value >> 16);
}
constexpr BYTE LOBYTE(uintptr_t value) {
  return static_cast<BYTE>(value);
}
constexpr BYTE HIBYTE(uintptr_t value) {
  return static_cast<BYTE>(value >> 8);
}
constexpr WORD MAKEWORD(uintptr_t low, uintptr_t high) {
  return static_cast<WORD>(LOBYTE(low) | LOBYTE(high) << 8);
}
constexpr LONG MAKELONG(uintptr_t low, uintptr_t high) {
  return static_cast<LONG>(DWORD{LOWORD(low)} | DWORD{LOWORD(high)} << 16);
}
