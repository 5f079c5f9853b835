#pragma once
// Kinds of windows: each has a procedure that gets its windows' messages. Names are the same in any capitals.

#include "../winbase.h"

using WNDPROC = LRESULT(CALLBACK*)(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

struct WNDCLASSA {
  UINT style;
  WNDPROC lpfnWndProc;
  int cbClsExtra;
  int cbWndExtra;  // bytes that each window has for SetWindowLongPtrA
  HINSTANCE hInstance;
  HICON hIcon;
  HCURSOR hCursor;       // null: the window sets one itself at WM_SETCURSOR
  HBRUSH hbrBackground;  // or a COLOR_ + 1; null: the window erases itself
  LPCSTR lpszMenuName;
  LPCSTR lpszClassName;
};
using LPWNDCLASSA = WNDCLASSA*;

struct WNDCLASSEXA {
  UINT cbSize;
  UINT style;
  WNDPROC lpfnWndProc;
  int cbClsExtra;
  int cbWndExtra;
  HINSTANCE hInstance;
  HICON hIcon;
  HCURSOR hCursor;
  HBRUSH hbrBackground;
  LPCSTR lpszMenuName;
  LPCSTR lpszClassName;
  HICON hIconSm;
};

PLATFORM_API ATOM WINAPI RegisterClassA(const WNDCLASSA* windowClass);
PLATFORM_API ATOM WINAPI RegisterClassExA(const WNDCLASSEXA* windowClass);
/// 1412 while there are windows of that class.
PLATFORM_API BOOL WINAPI UnregisterClassA(LPCSTR className, HINSTANCE instance);
/// Also of the system's own classes, such as "#32770" of dialogs: what comes back can be registered under another name.
PLATFORM_API BOOL WINAPI GetClassInfoA(HINSTANCE instance, LPCSTR className, LPWNDCLASSA windowClass);
PLATFORM_API int WINAPI GetClassNameA(HWND window, LPSTR buffer, int size);
