#pragma once
// When and where windows paint. A top-level window and all that lies in it share one picture: the parent paints first,
// then its children from the bottom up. A context draws over the window's children and reads what stands there.

#include "../windef.h"

struct PAINTSTRUCT {
  HDC hdc;
  BOOL fErase;  // nobody has erased yet
  RECT rcPaint;
  BOOL fRestore;
  BOOL fIncUpdate;
  BYTE rgbReserved[32];
};
using LPPAINTSTRUCT = PAINTSTRUCT*;

/// Takes what is invalid off the window, then sends WM_ERASEBKGND: what its handler invalidates stays invalid. While
/// that is answered with 0, erasing stays owed and comes again with the next WM_PAINT.
PLATFORM_API HDC WINAPI BeginPaint(HWND window, LPPAINTSTRUCT paint);
PLATFORM_API BOOL WINAPI EndPaint(HWND window, const PAINTSTRUCT* paint);
/// Null: the screen, for measuring. That of a hidden window draws nothing.
PLATFORM_API HDC WINAPI GetDC(HWND window);
/// With its frame, from the window's own corner.
PLATFORM_API HDC WINAPI GetWindowDC(HWND window);
PLATFORM_API int WINAPI ReleaseDC(HWND window, HDC context);

/// Null: all of it. By any thread. With `erase` it reaches the children, unless the window has WS_CLIPCHILDREN.
PLATFORM_API BOOL WINAPI InvalidateRect(HWND window, const RECT* rect, BOOL erase);
PLATFORM_API BOOL WINAPI InvalidateRgn(HWND window, HRGN region, BOOL erase);
PLATFORM_API BOOL WINAPI ValidateRect(HWND window, const RECT* rect);
/// Sends WM_PAINT to the window and its children where they are invalid.
PLATFORM_API BOOL WINAPI UpdateWindow(HWND window);

constexpr UINT RDW_INVALIDATE = 0x1;
constexpr UINT RDW_ERASE = 0x4;
constexpr UINT RDW_VALIDATE = 0x8;
constexpr UINT RDW_NOERASE = 0x20;
constexpr UINT RDW_NOCHILDREN = 0x40;
constexpr UINT RDW_ALLCHILDREN = 0x80;
constexpr UINT RDW_UPDATENOW = 0x100;
constexpr UINT RDW_ERASENOW = 0x200;
constexpr UINT RDW_FRAME = 0x400;
PLATFORM_API BOOL WINAPI RedrawWindow(HWND window, const RECT* rect, HRGN region, UINT how);
