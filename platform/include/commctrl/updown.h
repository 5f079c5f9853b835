#pragma once
// Two arrows that change the number in the field beside them, their buddy. Without a buddy they report like an upright
// slider.

#include "common.h"

#define UPDOWN_CLASSA "msctls_updown32"

constexpr DWORD UDS_WRAP = 1;
/// The number is written into the buddy, whose EN_CHANGE follows. Setting the range writes nothing.
constexpr DWORD UDS_SETBUDDYINT = 2;
/// Stands inside the buddy's right end, which gives up that width.
constexpr DWORD UDS_ALIGNRIGHT = 4;
constexpr DWORD UDS_ALIGNLEFT = 8;
/// The buddy is the control before it.
constexpr DWORD UDS_AUTOBUDDY = 0x10;
constexpr DWORD UDS_ARROWKEYS = 0x20;
constexpr DWORD UDS_HORZ = 0x40;
constexpr DWORD UDS_NOTHOUSANDS = 0x80;
constexpr DWORD UDS_HOTTRACK = 0x100;

constexpr UINT UDM_SETRANGE = 0x465;  // lParam: the end below, the beginning above it
constexpr UINT UDM_GETRANGE = 0x466;
constexpr UINT UDM_SETPOS = 0x467;
constexpr UINT UDM_GETPOS = 0x468;
constexpr UINT UDM_SETBUDDY = 0x469;
constexpr UINT UDM_GETBUDDY = 0x46A;
constexpr UINT UDM_SETRANGE32 = 0x46F;
constexpr UINT UDM_GETRANGE32 = 0x470;
constexpr UINT UDM_SETPOS32 = 0x471;
constexpr UINT UDM_GETPOS32 = 0x472;

/// Before the number changes; any answer but 0 keeps it.
constexpr UINT UDN_DELTAPOS = static_cast<UINT>(-722);
struct NMUPDOWN {
  NMHDR hdr;
  int iPos;
  int iDelta;
};
using LPNMUPDOWN = NMUPDOWN*;
