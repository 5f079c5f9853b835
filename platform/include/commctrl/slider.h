#pragma once
// Reports to its parent by WM_HSCROLL, upright by WM_VSCROLL: a TB_ code below, the position above it for the two codes
// of the thumb, and its own handle. Its position can be read at once.

#include "common.h"

#define TRACKBAR_CLASSA "msctls_trackbar32"

constexpr DWORD TBS_HORZ = 0;
constexpr DWORD TBS_AUTOTICKS = 1;
constexpr DWORD TBS_VERT = 2;
constexpr DWORD TBS_BOTTOM = 0;
constexpr DWORD TBS_RIGHT = 0;
constexpr DWORD TBS_NOTICKS = 0x10;

constexpr UINT TBM_GETPOS = 0x400;
constexpr UINT TBM_GETRANGEMIN = 0x401;
constexpr UINT TBM_GETRANGEMAX = 0x402;
constexpr UINT TBM_SETPOS = 0x405;
constexpr UINT TBM_SETRANGE = 0x406;
constexpr UINT TBM_SETRANGEMIN = 0x407;
constexpr UINT TBM_SETRANGEMAX = 0x408;
constexpr UINT TBM_SETTICFREQ = 0x414;
constexpr UINT TBM_SETPAGESIZE = 0x415;
constexpr UINT TBM_GETPAGESIZE = 0x416;
constexpr UINT TBM_SETLINESIZE = 0x417;
constexpr UINT TBM_GETLINESIZE = 0x418;
constexpr UINT TBM_GETTHUMBRECT = 0x419;
constexpr UINT TBM_GETCHANNELRECT = 0x41A;

constexpr WORD TB_LINEUP = 0;
constexpr WORD TB_LINEDOWN = 1;
constexpr WORD TB_PAGEUP = 2;
constexpr WORD TB_PAGEDOWN = 3;
constexpr WORD TB_THUMBPOSITION = 4;
constexpr WORD TB_THUMBTRACK = 5;
constexpr WORD TB_TOP = 6;
constexpr WORD TB_BOTTOM = 7;
constexpr WORD TB_ENDTRACK = 8;
