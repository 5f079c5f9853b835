#pragma once
// Texts and pictures out of a module's resources. For texts and bitmaps null stands for the program, for icons and
// cursors for the system.

#include "../winbase.h"

/// Cut when it does not fit; the answer is its length. Without such a string 0 and an empty text, never an error.
PLATFORM_API int WINAPI LoadStringA(HINSTANCE module, UINT id, LPSTR buffer, int size);

constexpr UINT IMAGE_BITMAP = 0;
constexpr UINT IMAGE_ICON = 1;
constexpr UINT IMAGE_CURSOR = 2;

constexpr UINT LR_DEFAULTCOLOR = 0;
constexpr UINT LR_DEFAULTSIZE = 0x40;
// 808080, C0C0C0 and DFDFDF become the desktop's shadow, face and light.
constexpr UINT LR_LOADMAP3DCOLORS = 0x1000;
constexpr UINT LR_CREATEDIBSECTION = 0x2000;  // a bitmap that keeps its colour table
constexpr UINT LR_SHARED = 0x8000;            // of icons and cursors, as LoadIconA has it

/// A width or height of 0 is the natural one; a stretched picture has no colour that the natural one lacks. Each call
/// makes a new bitmap.
PLATFORM_API HANDLE WINAPI LoadImageA(HINSTANCE module, LPCSTR name, UINT type, int width, int height,
                                      UINT how);
PLATFORM_API HBITMAP WINAPI LoadBitmapA(HINSTANCE module, LPCSTR name);

// These two answer the same handle at each call; nobody destroys it, and it goes with its module. The system has
// IDI_ERROR, IDC_ARROW and so on.
PLATFORM_API HICON WINAPI LoadIconA(HINSTANCE module, LPCSTR name);
PLATFORM_API HCURSOR WINAPI LoadCursorA(HINSTANCE module, LPCSTR name);
/// An icon or cursor of one's own.
PLATFORM_API HICON WINAPI CopyIcon(HICON icon);
PLATFORM_API BOOL WINAPI DestroyIcon(HICON icon);
PLATFORM_API BOOL WINAPI DestroyCursor(HCURSOR cursor);

#define IDI_ERROR MAKEINTRESOURCEA(32513)
#define IDI_QUESTION MAKEINTRESOURCEA(32514)
#define IDI_WARNING MAKEINTRESOURCEA(32515)
#define IDI_INFORMATION MAKEINTRESOURCEA(32516)
#define IDI_HAND IDI_ERROR
#define IDI_EXCLAMATION IDI_WARNING
#define IDI_ASTERISK IDI_INFORMATION

constexpr UINT DI_MASK = 1;  // black where it is, white elsewhere
constexpr UINT DI_IMAGE = 2;
constexpr UINT DI_NORMAL = 3;
/// A width or height of 0 is the icon's own. There are no icons of several frames, and no brush is used.
PLATFORM_API BOOL WINAPI DrawIconEx(HDC context, int x, int y, HICON icon, int width, int height, UINT frame,
                                    HBRUSH brush, UINT what);
