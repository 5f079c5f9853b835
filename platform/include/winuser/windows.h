#pragma once
// Windows: how they are made and ended, their tree, place and state. Only a window's own thread changes it; calls of
// other threads travel to that thread and wait there.

#include "classes.h"

constexpr int CW_USEDEFAULT = static_cast<int>(0x80000000);

// ---- making and ending --------------------------------------------------------------------------------------

/// What WM_NCCREATE and WM_CREATE bring.
struct CREATESTRUCTA {
  LPVOID lpCreateParams;
  HINSTANCE hInstance;
  HMENU hMenu;
  HWND hwndParent;
  int cy;
  int cx;
  int y;
  int x;
  LONG style;
  LPCSTR lpszName;
  LPCSTR lpszClass;
  DWORD dwExStyle;
};
using LPCREATESTRUCTA = CREATESTRUCTA*;

/// For a child `menu` is its number. A new child lies behind its siblings. The parent of a top-level window is its
/// owner: the window stays above it and goes with it. FALSE from WM_NCCREATE or -1 from WM_CREATE ends the window.
PLATFORM_API HWND WINAPI CreateWindowExA(DWORD extendedStyle, LPCSTR className, LPCSTR title, DWORD style,
                                         int x, int y, int width, int height, HWND parent, HMENU menu,
                                         HINSTANCE instance, LPVOID parameter);
/// By the window's own thread; 5 for others. First go the windows that it owns; its children live until its WM_DESTROY
/// has returned; WM_NCDESTROY is the last message that it ever gets.
PLATFORM_API BOOL WINAPI DestroyWindow(HWND window);
PLATFORM_API BOOL WINAPI IsWindow(HWND window);

constexpr DWORD LAYOUT_RTL = 1;
/// Where the windows of this process begin: 0, at the left, or LAYOUT_RTL. Programs ask for it to set their texts; the
/// frames of windows look the same with both.
PLATFORM_API BOOL WINAPI SetProcessDefaultLayout(DWORD layout);
PLATFORM_API BOOL WINAPI GetProcessDefaultLayout(LPDWORD layout);

// ---- tree ---------------------------------------------------------------------------------------------------

constexpr UINT GW_HWNDFIRST = 0;
constexpr UINT GW_HWNDLAST = 1;
constexpr UINT GW_HWNDNEXT = 2;
constexpr UINT GW_HWNDPREV = 3;
constexpr UINT GW_OWNER = 4;
constexpr UINT GW_CHILD = 5;

using WNDENUMPROC = BOOL(CALLBACK*)(HWND window, LPARAM parameter);

/// Of a pop-up window: its owner.
PLATFORM_API HWND WINAPI GetParent(HWND window);
/// Children are in the order in which they lie, the topmost first.
PLATFORM_API HWND WINAPI GetWindow(HWND window, UINT which);
PLATFORM_API BOOL WINAPI IsChild(HWND parent, HWND window);
PLATFORM_API HWND WINAPI GetDesktopWindow();
PLATFORM_API HWND WINAPI GetDlgItem(HWND window, int id);
PLATFORM_API int WINAPI GetDlgCtrlID(HWND window);
/// Top-level windows of all processes. A null class or title fits all.
PLATFORM_API HWND WINAPI FindWindowA(LPCSTR className, LPCSTR title);
PLATFORM_API HWND WINAPI WindowFromPoint(POINT screenPoint);
PLATFORM_API BOOL WINAPI BringWindowToTop(HWND window);
/// The top-level windows of this process, until the procedure answers FALSE.
PLATFORM_API BOOL WINAPI EnumWindows(WNDENUMPROC procedure, LPARAM parameter);
PLATFORM_API BOOL WINAPI EnumChildWindows(HWND window, WNDENUMPROC procedure, LPARAM parameter);
PLATFORM_API DWORD WINAPI GetWindowThreadProcessId(HWND window, LPDWORD process);

// ---- place --------------------------------------------------------------------------------------------------
// Of children in their parent's client area, of others on the screen.

constexpr UINT SWP_NOSIZE = 0x1;
constexpr UINT SWP_NOMOVE = 0x2;
constexpr UINT SWP_NOZORDER = 0x4;
constexpr UINT SWP_NOREDRAW = 0x8;
constexpr UINT SWP_NOACTIVATE = 0x10;
constexpr UINT SWP_FRAMECHANGED = 0x20;
constexpr UINT SWP_SHOWWINDOW = 0x40;
constexpr UINT SWP_HIDEWINDOW = 0x80;
constexpr UINT SWP_NOOWNERZORDER = 0x200;
constexpr UINT SWP_NOSENDCHANGING = 0x400;
#define HWND_TOP (reinterpret_cast<HWND>(static_cast<LONG_PTR>(0)))
#define HWND_BOTTOM (reinterpret_cast<HWND>(static_cast<LONG_PTR>(1)))
#define HWND_TOPMOST (reinterpret_cast<HWND>(static_cast<LONG_PTR>(-1)))
#define HWND_NOTOPMOST (reinterpret_cast<HWND>(static_cast<LONG_PTR>(-2)))

/// What WM_WINDOWPOSCHANGING, which may change it, and WM_WINDOWPOSCHANGED bring.
struct WINDOWPOS {
  HWND hwnd;
  HWND hwndInsertAfter;
  int x;
  int y;
  int cx;
  int cy;
  UINT flags;
};
using LPWINDOWPOS = WINDOWPOS*;

PLATFORM_API BOOL WINAPI SetWindowPos(HWND window, HWND behind, int x, int y, int width, int height,
                                      UINT how);
/// With `repaint` it has painted itself, and its children, when the call returns.
PLATFORM_API BOOL WINAPI MoveWindow(HWND window, int x, int y, int width, int height, BOOL repaint);
PLATFORM_API BOOL WINAPI GetWindowRect(HWND window, LPRECT screenRect);
PLATFORM_API BOOL WINAPI GetClientRect(HWND window, LPRECT rect);
PLATFORM_API BOOL WINAPI ScreenToClient(HWND window, LPPOINT point);
PLATFORM_API BOOL WINAPI ClientToScreen(HWND window, LPPOINT point);
/// From one client area to another; null is the screen.
PLATFORM_API int WINAPI MapWindowPoints(HWND from, HWND to, LPPOINT points, UINT count);
/// A client rectangle becomes that of the window around it.
PLATFORM_API BOOL WINAPI AdjustWindowRectEx(LPRECT rect, DWORD style, BOOL hasMenu, DWORD extendedStyle);
/// The window owns the region from then on; null: the whole rectangle. What lies outside is neither painted nor
/// clicked.
PLATFORM_API int WINAPI SetWindowRgn(HWND window, HRGN region, BOOL redraw);

// ---- state --------------------------------------------------------------------------------------------------

constexpr int SW_HIDE = 0;
constexpr int SW_SHOWNORMAL = 1;
constexpr int SW_SHOWMINIMIZED = 2;
constexpr int SW_SHOWMAXIMIZED = 3;
constexpr int SW_SHOWNOACTIVATE = 4;
constexpr int SW_SHOW = 5;
constexpr int SW_MINIMIZE = 6;
constexpr int SW_SHOWMINNOACTIVE = 7;
constexpr int SW_SHOWNA = 8;
constexpr int SW_RESTORE = 9;

constexpr int GWL_STYLE = -16;
constexpr int GWL_EXSTYLE = -20;
constexpr int GWL_ID = -12;
constexpr int GWLP_ID = -12;
constexpr int GWLP_WNDPROC = -4;
constexpr int GWLP_HINSTANCE = -6;
constexpr int GWLP_HWNDPARENT = -8;
constexpr int GWLP_USERDATA = -21;

PLATFORM_API BOOL WINAPI ShowWindow(HWND window, int how);
PLATFORM_API BOOL WINAPI IsWindowVisible(HWND window);
PLATFORM_API BOOL WINAPI IsIconic(HWND window);
PLATFORM_API BOOL WINAPI EnableWindow(HWND window, BOOL enable);
PLATFORM_API BOOL WINAPI IsWindowEnabled(HWND window);
PLATFORM_API BOOL WINAPI FlashWindow(HWND window, BOOL invert);
PLATFORM_API LONG WINAPI GetWindowLongA(HWND window, int index);
PLATFORM_API LONG WINAPI SetWindowLongA(HWND window, int index, LONG value);
/// Indexes from 0 on are places in the bytes that the class has asked for.
PLATFORM_API LONG_PTR WINAPI GetWindowLongPtrA(HWND window, int index);
PLATFORM_API LONG_PTR WINAPI SetWindowLongPtrA(HWND window, int index, LONG_PTR value);
PLATFORM_API int WINAPI GetWindowTextA(HWND window, LPSTR buffer, int size);
PLATFORM_API int WINAPI GetWindowTextLengthA(HWND window);
PLATFORM_API BOOL WINAPI SetWindowTextA(HWND window, LPCSTR text);
