#pragma once
// The numbers of messages, from the one table of them all.

#include "../windef.h"

#define MESSAGE(number, name, parameters) constexpr UINT name = number;
#include "messages.def"

constexpr UINT WM_KEYFIRST = 0x100;
constexpr UINT WM_KEYLAST = 0x108;
constexpr UINT WM_MOUSEFIRST = 0x200;
constexpr UINT WM_MOUSELAST = 0x20A;
/// A program's own: for its window classes from WM_USER, for all of it from WM_APP.
constexpr UINT WM_USER = 0x400;
constexpr UINT WM_APP = 0x8000;

constexpr WPARAM PBT_APMSUSPEND = 4;
constexpr WPARAM PBT_APMSTANDBY = 5;
constexpr WPARAM PBT_APMBATTERYLOW = 9;
constexpr LPARAM ENDSESSION_LOGOFF = 0x80000000;

// How a window has changed its size: wParam of WM_SIZE.
constexpr WPARAM SIZE_RESTORED = 0;
constexpr WPARAM SIZE_MINIMIZED = 1;
constexpr WPARAM SIZE_MAXIMIZED = 2;
// Which of a window's icons: wParam of WM_SETICON.
constexpr WPARAM ICON_SMALL = 0;
constexpr WPARAM ICON_BIG = 1;

/// How all begins that WM_NOTIFY brings.
struct NMHDR {
  HWND hwndFrom;
  UINT_PTR idFrom;
  UINT code;
};
using LPNMHDR = NMHDR*;

// What has happened to a slider or scroll bar: low word of wParam of WM_HSCROLL and WM_VSCROLL, whose high word is the
// position with the two of the thumb.
constexpr WORD SB_LINEUP = 0;
constexpr WORD SB_LINELEFT = 0;
constexpr WORD SB_LINEDOWN = 1;
constexpr WORD SB_LINERIGHT = 1;
constexpr WORD SB_PAGEUP = 2;
constexpr WORD SB_PAGELEFT = 2;
constexpr WORD SB_PAGEDOWN = 3;
constexpr WORD SB_PAGERIGHT = 3;
constexpr WORD SB_THUMBPOSITION = 4;
constexpr WORD SB_THUMBTRACK = 5;
constexpr WORD SB_TOP = 6;
constexpr WORD SB_LEFT = 6;
constexpr WORD SB_BOTTOM = 7;
constexpr WORD SB_RIGHT = 7;
constexpr WORD SB_ENDSCROLL = 8;
