#pragma once
// Hooks: functions of a thread that see its new windows, or the messages of dialogs' loops, before anybody else.

#include "queue.h"
#include "windows.h"

struct HHOOK__;
using HHOOK = HHOOK__*;
using HOOKPROC = LRESULT(CALLBACK*)(int code, WPARAM wParam, LPARAM lParam);

/// Called with MSGF_DIALOGBOX and a MSG as lParam, by the loops of dialogs, sheets and message boxes: anything but 0
/// and the message is dropped, for it is dealt with.
constexpr int WH_MSGFILTER = -1;
constexpr int MSGF_DIALOGBOX = 0;
/// Called with HCBT_CREATEWND, the window as wParam and a CBT_CREATEWNDA as lParam, before the window gets its first
/// message: its procedure can be changed already. Anything but 0 ends the window.
constexpr int WH_CBT = 5;
constexpr int HCBT_CREATEWND = 3;

struct CBT_CREATEWNDA {
  CREATESTRUCTA* lpcs;
  HWND hwndInsertAfter;
};
using LPCBT_CREATEWNDA = CBT_CREATEWNDA*;

/// For the calling thread alone: null as module, and its own number. The newest hook of a kind is called.
PLATFORM_API HHOOK WINAPI SetWindowsHookExA(int kind, HOOKPROC procedure, HINSTANCE module, DWORD threadId);
/// By the same thread.
PLATFORM_API BOOL WINAPI UnhookWindowsHookEx(HHOOK hook);
/// What a hook does with what is not for it: asks the one before.
PLATFORM_API LRESULT WINAPI CallNextHookEx(HHOOK unused, int code, WPARAM wParam, LPARAM lParam);
/// For loops that serve a dialog: whether a hook has dealt with the message.
PLATFORM_API BOOL WINAPI CallMsgFilterA(LPMSG message, int code);
