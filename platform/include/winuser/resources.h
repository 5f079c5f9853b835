#pragma once
// Texts and pictures out of a module's resources. Null stands for the program.

#include "../winbase.h"

/// Cut when it does not fit; the answer is its length. Without such a string 0 and an empty text, never an error.
PLATFORM_API int WINAPI LoadStringA(HINSTANCE module, UINT id, LPSTR buffer, int size);

constexpr UINT IMAGE_BITMAP = 0;
constexpr UINT IMAGE_ICON = 1;
constexpr UINT IMAGE_CURSOR = 2;

constexpr UINT LR_DEFAULTCOLOR = 0;
constexpr UINT LR_LOADTRANSPARENT = 0x20;
constexpr UINT LR_DEFAULTSIZE = 0x40;
constexpr UINT LR_LOADMAP3DCOLORS = 0x1000;
constexpr UINT LR_CREATEDIBSECTION = 0x2000;
constexpr UINT LR_SHARED = 0x8000;

/// Each call makes a new object, LR_SHARED or not. A width or height of 0 is the natural one; stretched pictures have no
/// colour that the natural one lacks. With LR_CREATEDIBSECTION a bitmap keeps its colour table.
PLATFORM_API HANDLE WINAPI LoadImageA(HINSTANCE module, LPCSTR name, UINT type, int width, int height,
                                      UINT how);
PLATFORM_API HBITMAP WINAPI LoadBitmapA(HINSTANCE module, LPCSTR name);
PLATFORM_API HICON WINAPI LoadIconA(HINSTANCE module, LPCSTR name);
/// Without a module one of the system's own: IDC_ARROW and so on.
PLATFORM_API HCURSOR WINAPI LoadCursorA(HINSTANCE module, LPCSTR name);
PLATFORM_API HICON WINAPI CopyIcon(HICON icon);
PLATFORM_API BOOL WINAPI DestroyIcon(HICON icon);
PLATFORM_API BOOL WINAPI DestroyCursor(HCURSOR cursor);
