#pragma once
// What a module or program tells about itself: its version, and texts such as its maker's name. A VERSIONINFO statement
// in its resource script says it.

#include "winbase.h"

struct VS_FIXEDFILEINFO {
  DWORD dwSignature;  // 0xFEEF04BD
  DWORD dwStrucVersion;
  DWORD dwFileVersionMS;
  DWORD dwFileVersionLS;
  DWORD dwProductVersionMS;
  DWORD dwProductVersionLS;
  DWORD dwFileFlagsMask;
  DWORD dwFileFlags;
  DWORD dwFileOS;
  DWORD dwFileType;
  DWORD dwFileSubtype;
  DWORD dwFileDateMS;
  DWORD dwFileDateLS;
};
static_assert(sizeof(VS_FIXEDFILEINFO) == 52);

/// Found like a module. 0 with last error 1813 for a file that tells none.
PLATFORM_API DWORD WINAPI GetFileVersionInfoSizeA(LPCSTR file, LPDWORD zero);
PLATFORM_API BOOL WINAPI GetFileVersionInfoA(LPCSTR file, DWORD ignored, DWORD size, LPVOID data);
/// Of what the call above has given: "\" is a VS_FIXEDFILEINFO, "\StringFileInfo\040904E4\CompanyName" a text, whose
/// size counts its zero.
PLATFORM_API BOOL WINAPI VerQueryValueA(LPCVOID data, LPCSTR block, LPVOID* value, UINT* size);
