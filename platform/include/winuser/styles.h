/*
 * Names the bits that callers join with | into a window's style, its extended style or its class's
 * style; the three groups number their bits separately, so that 0x20 is WS_EX_TRANSPARENT in one
 * and CS_OWNDC in another.
 */
#pragma once
// Styles of windows. They count whenever they are looked at: who changes one later, changes the window.

#include "../windef.h"

// Zero, so no test with & finds it: such a window is one with neither WS_POPUP nor WS_CHILD.
constexpr DWORD WS_OVERLAPPED = 0;
constexpr DWORD WS_POPUP = 0x80000000;
constexpr DWORD WS_CHILD = 0x40000000;
constexpr DWORD WS_MINIMIZE = 0x20000000;
constexpr DWORD WS_VISIBLE = 0x10000000;
constexpr DWORD WS_DISABLED = 0x8000000;
constexpr DWORD WS_CLIPSIBLINGS = 0x4000000;
constexpr DWORD WS_CLIPCHILDREN = 0x2000000;
constexpr DWORD WS_MAXIMIZE = 0x1000000;
// Test it with (style & WS_CAPTION) == WS_CAPTION, as a window with a mere border has one of its
// bits too.
constexpr DWORD WS_CAPTION = 0xC00000;  // the next two together
constexpr DWORD WS_BORDER = 0x800000;
constexpr DWORD WS_DLGFRAME = 0x400000;
constexpr DWORD WS_VSCROLL = 0x200000;
constexpr DWORD WS_HSCROLL = 0x100000;
constexpr DWORD WS_SYSMENU = 0x80000;
constexpr DWORD WS_THICKFRAME = 0x40000;
// For children, and below for top-level windows, which have the same two bits.
constexpr DWORD WS_GROUP = 0x20000;
constexpr DWORD WS_TABSTOP = 0x10000;
constexpr DWORD WS_MINIMIZEBOX = 0x20000;
constexpr DWORD WS_MAXIMIZEBOX = 0x10000;
// WS_CAPTION, WS_SYSMENU, WS_THICKFRAME and both boxes: 0xC00000 + 0x80000 + 0x40000 + 0x20000 +
// 0x10000.
constexpr DWORD WS_OVERLAPPEDWINDOW = 0xCF0000;
// WS_POPUP, WS_BORDER and WS_SYSMENU: 0x80000000 + 0x800000 + 0x80000.
constexpr DWORD WS_POPUPWINDOW = 0x80880000;

constexpr DWORD WS_EX_DLGMODALFRAME = 0x1;
constexpr DWORD WS_EX_NOPARENTNOTIFY = 0x4;
constexpr DWORD WS_EX_TOPMOST = 0x8;
constexpr DWORD WS_EX_ACCEPTFILES = 0x10;
constexpr DWORD WS_EX_TRANSPARENT = 0x20;
constexpr DWORD WS_EX_TOOLWINDOW = 0x80;
constexpr DWORD WS_EX_WINDOWEDGE = 0x100;
constexpr DWORD WS_EX_CLIENTEDGE = 0x200;
constexpr DWORD WS_EX_CONTEXTHELP = 0x400;
constexpr DWORD WS_EX_RIGHT = 0x1000;
constexpr DWORD WS_EX_LEFT = 0;
constexpr DWORD WS_EX_RTLREADING = 0x2000;
constexpr DWORD WS_EX_LTRREADING = 0;
constexpr DWORD WS_EX_LEFTSCROLLBAR = 0x4000;
constexpr DWORD WS_EX_CONTROLPARENT = 0x10000;
constexpr DWORD WS_EX_STATICEDGE = 0x20000;
constexpr DWORD WS_EX_APPWINDOW = 0x40000;
constexpr DWORD WS_EX_NOACTIVATE = 0x8000000;

// Of window classes.
constexpr UINT CS_VREDRAW = 0x1;
constexpr UINT CS_HREDRAW = 0x2;
constexpr UINT CS_DBLCLKS = 0x8;
constexpr UINT CS_OWNDC = 0x20;
constexpr UINT CS_CLASSDC = 0x40;
constexpr UINT CS_PARENTDC = 0x80;
constexpr UINT CS_NOCLOSE = 0x200;
constexpr UINT CS_SAVEBITS = 0x800;
constexpr UINT CS_GLOBALCLASS = 0x4000;
