#pragma once
// Menus: the one that each captioned window has, and those that pop up. Any thread may change their items.

#include "../windef.h"

constexpr UINT MF_BYCOMMAND = 0;
constexpr UINT MF_BYPOSITION = 0x400;
constexpr UINT MF_ENABLED = 0;
constexpr UINT MF_GRAYED = 0x1;
constexpr UINT MF_DISABLED = 0x2;
constexpr UINT MF_CHECKED = 0x8;
constexpr UINT MF_UNCHECKED = 0;
constexpr UINT MF_STRING = 0;
constexpr UINT MF_POPUP = 0x10;
constexpr UINT MF_SEPARATOR = 0x800;

// Items of the system menu: wParam of WM_SYSCOMMAND, whose lowest four bits are not to be looked at.
constexpr UINT SC_MOVE = 0xF010;
constexpr UINT SC_MINIMIZE = 0xF020;
constexpr UINT SC_MAXIMIZE = 0xF030;
constexpr UINT SC_CLOSE = 0xF060;
constexpr UINT SC_MOUSEMENU = 0xF090;
constexpr UINT SC_KEYMENU = 0xF100;
constexpr UINT SC_RESTORE = 0xF120;
constexpr UINT SC_CONTEXTHELP = 0xF180;

constexpr UINT TPM_LEFTALIGN = 0;
constexpr UINT TPM_RIGHTBUTTON = 0x2;
constexpr UINT TPM_CENTERALIGN = 0x4;
constexpr UINT TPM_RIGHTALIGN = 0x8;
constexpr UINT TPM_BOTTOMALIGN = 0x20;
constexpr UINT TPM_NONOTIFY = 0x80;
constexpr UINT TPM_RETURNCMD = 0x100;

/// Without SC_CLOSE, or with it greyed, neither the close box nor Alt+F4 does anything. `revert` brings the first state
/// back, and answers null.
PLATFORM_API HMENU WINAPI GetSystemMenu(HWND window, BOOL revert);
/// Answers the state before, -1 without such an item.
PLATFORM_API BOOL WINAPI EnableMenuItem(HMENU menu, UINT item, UINT how);
PLATFORM_API DWORD WINAPI CheckMenuItem(HMENU menu, UINT item, UINT how);
PLATFORM_API BOOL WINAPI DeleteMenu(HMENU menu, UINT item, UINT how);
PLATFORM_API HMENU WINAPI CreatePopupMenu();
PLATFORM_API BOOL WINAPI DestroyMenu(HMENU menu);
PLATFORM_API BOOL WINAPI AppendMenuA(HMENU menu, UINT how, UINT_PTR id, LPCSTR text);
/// Returns when the person has chosen: with TPM_RETURNCMD the item, else TRUE, and WM_COMMAND is posted.
PLATFORM_API BOOL WINAPI TrackPopupMenu(HMENU menu, UINT how, int x, int y, int reserved, HWND window,
                                        const RECT* ignored);
