#pragma once
// Messages. Those that are sent run the window's procedure on the thread that made the window, and their sender waits
// for the result; those that are posted wait in that thread's queue.
//
// A thread takes them in this order: sent, posted, WM_QUIT, input, WM_PAINT, WM_TIMER. The last two are made when the
// thread asks and has nothing else to do.

#include "classes.h"
#include "messages.h"

/// All top-level windows of the computer.
#define HWND_BROADCAST (reinterpret_cast<HWND>(static_cast<ULONG_PTR>(0xFFFF)))

struct MSG {
  HWND hwnd;
  UINT message;
  WPARAM wParam;
  LPARAM lParam;
  DWORD time;
  POINT pt;  // of the pointer, on the screen
};
using LPMSG = MSG*;

PLATFORM_API LRESULT WINAPI DefWindowProcA(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
PLATFORM_API LRESULT WINAPI CallWindowProcA(WNDPROC procedure, HWND window, UINT message, WPARAM wParam,
                                            LPARAM lParam);
PLATFORM_API LRESULT WINAPI SendMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
PLATFORM_API BOOL WINAPI PostMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
/// For one window with its children, or all of the thread; for messages from `first` to `last`, or all. 0 once the
/// thread shall quit and nothing else waits; -1 when it fails.
PLATFORM_API BOOL WINAPI GetMessageA(LPMSG message, HWND window, UINT first, UINT last);
constexpr UINT PM_NOREMOVE = 0;
constexpr UINT PM_REMOVE = 1;
/// The same without waiting; FALSE when there is none. WM_QUIT is one here.
PLATFORM_API BOOL WINAPI PeekMessageA(LPMSG message, HWND window, UINT first, UINT last, UINT remove);

constexpr DWORD QS_KEY = 0x1;
constexpr DWORD QS_MOUSEMOVE = 0x2;
constexpr DWORD QS_MOUSEBUTTON = 0x4;
constexpr DWORD QS_MOUSE = 0x6;
constexpr DWORD QS_INPUT = 0x7;
constexpr DWORD QS_POSTMESSAGE = 0x8;
constexpr DWORD QS_TIMER = 0x10;
constexpr DWORD QS_PAINT = 0x20;
constexpr DWORD QS_SENDMESSAGE = 0x40;
constexpr DWORD QS_ALLEVENTS = 0xBF;
constexpr DWORD QS_ALLINPUT = 0xFF;
/// Waits for one of the objects, or until a message of these kinds is there for the thread, however long it has been:
/// that answers WAIT_OBJECT_0 + count, and the message stays. To wait for all answers 50.
PLATFORM_API DWORD WINAPI MsgWaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL waitAll,
                                                    DWORD milliseconds, DWORD kinds);
/// To a thread of this process, for no window. 1444 unless the thread has a queue: it gets one when it first asks for
/// messages, makes a window or posts to itself.
PLATFORM_API BOOL WINAPI PostThreadMessageA(DWORD threadId, UINT message, WPARAM wParam, LPARAM lParam);
/// Posts the character that a key has given. FALSE when the message is no key's.
PLATFORM_API BOOL WINAPI TranslateMessage(const MSG* message);
/// Does nothing with a message for no window.
PLATFORM_API LRESULT WINAPI DispatchMessageA(const MSG* message);
PLATFORM_API void WINAPI PostQuitMessage(int exitCode);
/// Where the pointer was when the message came that is being handled: x and y as in MAKELONG.
PLATFORM_API DWORD WINAPI GetMessagePos();

using TIMERPROC = void(CALLBACK*)(HWND window, UINT message, UINT_PTR id, DWORD time);

/// One with the window's and id of a running timer replaces it. A late one comes once. With a procedure
/// DispatchMessageA calls that instead of the window's.
PLATFORM_API UINT_PTR WINAPI SetTimer(HWND window, UINT_PTR id, UINT milliseconds, TIMERPROC procedure);
PLATFORM_API BOOL WINAPI KillTimer(HWND window, UINT_PTR id);
