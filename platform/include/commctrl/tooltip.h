#pragma once
// A small text that appears when the pointer rests on a tool: a control, or an area of a window.

#include "common.h"

#define TOOLTIPS_CLASSA "tooltips_class32"

constexpr DWORD TTS_ALWAYSTIP = 1;
constexpr UINT TTF_IDISHWND = 1;
constexpr UINT TTF_RTLREADING = 4;
/// The tip sees the tool's mouse messages by itself; else they are given to it by TTM_RELAYEVENT.
constexpr UINT TTF_SUBCLASS = 0x10;

/// lpszText may be a text, the number of one in hinst, or LPSTR_TEXTCALLBACKA.
struct TOOLINFOA {
  UINT cbSize;
  UINT uFlags;
  HWND hwnd;
  UINT_PTR uId;
  RECT rect;
  HINSTANCE hinst;
  LPSTR lpszText;
  LPARAM lParam;
};
using LPTOOLINFOA = TOOLINFOA*;

constexpr UINT TTM_ACTIVATE = 0x401;
constexpr UINT TTM_SETDELAYTIME = 0x403;
constexpr UINT TTM_ADDTOOLA = 0x404;
constexpr UINT TTM_DELTOOLA = 0x405;
constexpr UINT TTM_RELAYEVENT = 0x407;
constexpr UINT TTM_UPDATETIPTEXTA = 0x40C;
constexpr UINT TTM_GETTOOLCOUNT = 0x40D;
constexpr UINT TTM_SETMAXTIPWIDTH = 0x418;
constexpr UINT TTM_POP = 0x41C;
constexpr WPARAM TTDT_AUTOMATIC = 0;
constexpr WPARAM TTDT_RESHOW = 1;
constexpr WPARAM TTDT_AUTOPOP = 2;
constexpr WPARAM TTDT_INITIAL = 3;

constexpr UINT TTN_GETDISPINFOA = static_cast<UINT>(-520);
constexpr UINT TTN_NEEDTEXTA = TTN_GETDISPINFOA;
struct NMTTDISPINFOA {
  NMHDR hdr;
  LPSTR lpszText;
  char szText[80];
  HINSTANCE hinst;
  UINT uFlags;
  LPARAM lParam;
};
using LPNMTTDISPINFOA = NMTTDISPINFOA*;
using TOOLTIPTEXTA = NMTTDISPINFOA;
