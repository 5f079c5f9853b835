#pragma once
// Windows without a picture, and the messages between them: those that are sent run the window's procedure on the
// thread that made the window, and their sender waits for the result; those that are posted wait in that thread's queue.
//
// A thread that waits in GetMessageA or SendMessageA serves what others send to its windows. A window goes with its
// thread. To one that is gone nothing can be sent: the answer is 0 at once, and the last error 1400. No handle ever
// reaches a newer window. Windows of other processes are found and get messages too, from their own user's programs and
// from administrators'.

#include "winbase.h"
#include "wingdi.h"
#include "winuser/drawing.h"
#include "winuser/resources.h"

using WNDPROC = LRESULT(CALLBACK*)(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

constexpr UINT WM_DESTROY = 0x2;
constexpr UINT WM_CLOSE = 0x10;
constexpr UINT WM_QUIT = 0x12;
constexpr UINT WM_ENDSESSION = 0x16;
constexpr UINT WM_POWERBROADCAST = 0x218;
constexpr UINT WM_USER = 0x400;

constexpr WPARAM PBT_APMSUSPEND = 4;
constexpr WPARAM PBT_APMSTANDBY = 5;
constexpr WPARAM PBT_APMBATTERYLOW = 9;
constexpr LPARAM ENDSESSION_LOGOFF = 0x80000000;

constexpr DWORD WS_OVERLAPPEDWINDOW = 0xCF0000;
constexpr int CW_USEDEFAULT = static_cast<int>(0x80000000);
constexpr int SW_HIDE = 0;
constexpr int SW_SHOWNORMAL = 1;
constexpr int COLOR_WINDOW = 5;
#define IDC_ARROW (reinterpret_cast<LPCSTR>(static_cast<ULONG_PTR>(32512)))
/// All top-level windows of the computer.
#define HWND_BROADCAST (reinterpret_cast<HWND>(static_cast<ULONG_PTR>(0xFFFF)))

struct WNDCLASSA {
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
};

struct MSG {
  HWND hwnd;
  UINT message;
  WPARAM wParam;
  LPARAM lParam;
  DWORD time;
  POINT pt;
};
using LPMSG = MSG*;

PLATFORM_API ATOM WINAPI RegisterClassA(const WNDCLASSA* windowClass);
/// 1412 while there are windows of that class.
PLATFORM_API BOOL WINAPI UnregisterClassA(LPCSTR className, HINSTANCE instance);
/// Top-level windows only; others get 50.
PLATFORM_API HWND WINAPI CreateWindowExA(DWORD extendedStyle, LPCSTR className, LPCSTR title, DWORD style,
                                         int x, int y, int width, int height, HWND parent, HMENU menu,
                                         HINSTANCE instance, LPVOID parameter);
/// By the window's own thread; 5 for others.
PLATFORM_API BOOL WINAPI DestroyWindow(HWND window);
PLATFORM_API BOOL WINAPI ShowWindow(HWND window, int how);
PLATFORM_API BOOL WINAPI UpdateWindow(HWND window);
/// A null class or title fits all.
PLATFORM_API HWND WINAPI FindWindowA(LPCSTR className, LPCSTR title);

PLATFORM_API LRESULT WINAPI DefWindowProcA(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
PLATFORM_API LRESULT WINAPI SendMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
PLATFORM_API BOOL WINAPI PostMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
/// For all windows of the thread: no window and no range of messages can be chosen. 0 once the thread shall quit and
/// nothing else waits; -1 when it fails.
PLATFORM_API BOOL WINAPI GetMessageA(LPMSG message, HWND window, UINT first, UINT last);
constexpr UINT PM_NOREMOVE = 0;
constexpr UINT PM_REMOVE = 1;
/// The same without waiting; FALSE when there is none. WM_QUIT is one here.
PLATFORM_API BOOL WINAPI PeekMessageA(LPMSG message, HWND window, UINT first, UINT last, UINT remove);
constexpr DWORD QS_ALLINPUT = 0xFF;
/// Waits for one of the objects, or until a message of any kind is there for the thread, however long it has been:
/// that answers WAIT_OBJECT_0 + count, and the message stays. To wait for all, or for some kinds only, answers 50.
PLATFORM_API DWORD WINAPI MsgWaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL waitAll,
                                                    DWORD milliseconds, DWORD kinds);
/// To a thread of this process, for no window. 1444 unless the thread has a queue: it gets one when it first asks for
/// messages, makes a window or posts to itself.
PLATFORM_API BOOL WINAPI PostThreadMessageA(DWORD threadId, UINT message, WPARAM wParam, LPARAM lParam);
/// FALSE: there are no keys that could become characters.
PLATFORM_API BOOL WINAPI TranslateMessage(const MSG* message);
/// Does nothing with a message for no window.
PLATFORM_API LRESULT WINAPI DispatchMessageA(const MSG* message);
PLATFORM_API void WINAPI PostQuitMessage(int exitCode);
