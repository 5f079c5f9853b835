#pragma once
// Memory that has a handle, so that programs and libraries can give it to each other.

#include "winbase.h"

constexpr UINT GMEM_MOVEABLE = 0x2;
constexpr UINT GMEM_ZEROINIT = 0x40;
constexpr UINT GHND = GMEM_MOVEABLE | GMEM_ZEROINIT;

/// Movable only, else 50. Null when there is not so much.
PLATFORM_API HGLOBAL WINAPI GlobalAlloc(UINT how, SIZE_T size);
/// Null when it is done, else the handle.
PLATFORM_API HGLOBAL WINAPI GlobalFree(HGLOBAL memory);
/// Where its bytes are, at a multiple of 16. They never move here.
PLATFORM_API LPVOID WINAPI GlobalLock(HGLOBAL memory);
/// Nobody counts the locks: it answers FALSE with the last error 0, as for the last of them.
PLATFORM_API BOOL WINAPI GlobalUnlock(HGLOBAL memory);
/// 0 when it is gone.
PLATFORM_API SIZE_T WINAPI GlobalSize(HGLOBAL memory);
