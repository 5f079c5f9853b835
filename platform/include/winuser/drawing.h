#pragma once
// Drawing that windows and their controls do: texts in rectangles, edges, and the desktop's colours.

#include "../windef.h"

/// One of COLOR_...; 0 for what there is not.
PLATFORM_API COLORREF WINAPI GetSysColor(int which);
/// The same one at each call; nobody deletes it.
PLATFORM_API HBRUSH WINAPI GetSysColorBrush(int which);

// These three take COLOR_... + 1 for a brush, too.
PLATFORM_API int WINAPI FillRect(HDC context, const RECT* area, HBRUSH brush);
/// A line of one pixel inside the rectangle.
PLATFORM_API int WINAPI FrameRect(HDC context, const RECT* area, HBRUSH brush);
PLATFORM_API BOOL WINAPI InvertRect(HDC context, const RECT* area);
/// Every second pixel around the rectangle inverted: drawn again, it is gone.
PLATFORM_API BOOL WINAPI DrawFocusRect(HDC context, const RECT* area);

constexpr UINT DT_TOP = 0;
constexpr UINT DT_LEFT = 0;
constexpr UINT DT_CENTER = 1;
constexpr UINT DT_RIGHT = 2;
constexpr UINT DT_VCENTER = 4;  // like DT_BOTTOM with DT_SINGLELINE alone
constexpr UINT DT_BOTTOM = 8;
constexpr UINT DT_WORDBREAK = 0x10;   // not with DT_SINGLELINE
constexpr UINT DT_SINGLELINE = 0x20;  // line ends are blanks
constexpr UINT DT_NOCLIP = 0x100;
constexpr UINT DT_CALCRECT = 0x400;      // draws nothing, but makes the rectangle as large as the text
constexpr UINT DT_NOPREFIX = 0x800;      // & is a letter like others, not the mark of the mnemonic
constexpr UINT DT_EDITCONTROL = 0x2000;  // no half line at the end
constexpr UINT DT_END_ELLIPSIS = 0x8000;
constexpr UINT DT_RTLREADING = 0x20000;  // code page 1252 has nothing that it could change
/// A length of -1: up to the zero. Answers the text's height; with DT_VCENTER or DT_BOTTOM from the rectangle's top to
/// the text's end.
PLATFORM_API int WINAPI DrawTextA(HDC context, LPCSTR text, int length, LPRECT area, UINT format);

constexpr UINT BDR_RAISEDOUTER = 1;
constexpr UINT BDR_SUNKENOUTER = 2;
constexpr UINT BDR_RAISEDINNER = 4;
constexpr UINT BDR_SUNKENINNER = 8;
constexpr UINT EDGE_RAISED = BDR_RAISEDOUTER | BDR_RAISEDINNER;
constexpr UINT EDGE_SUNKEN = BDR_SUNKENOUTER | BDR_SUNKENINNER;
constexpr UINT EDGE_ETCHED = BDR_SUNKENOUTER | BDR_RAISEDINNER;
constexpr UINT EDGE_BUMP = BDR_RAISEDOUTER | BDR_SUNKENINNER;
constexpr UINT BF_LEFT = 1;
constexpr UINT BF_TOP = 2;
constexpr UINT BF_RIGHT = 4;
constexpr UINT BF_BOTTOM = 8;
constexpr UINT BF_RECT = BF_LEFT | BF_TOP | BF_RIGHT | BF_BOTTOM;
constexpr UINT BF_MIDDLE = 0x800;   // fills the inside
constexpr UINT BF_SOFT = 0x1000;    // as push buttons have it
constexpr UINT BF_ADJUST = 0x2000;  // leaves the inside in the rectangle
constexpr UINT BF_FLAT = 0x4000;
constexpr UINT BF_MONO = 0x8000;
PLATFORM_API BOOL WINAPI DrawEdge(HDC context, LPRECT area, UINT edge, UINT flags);

constexpr UINT DFC_CAPTION = 1;
constexpr UINT DFC_MENU = 2;
constexpr UINT DFC_SCROLL = 3;
constexpr UINT DFC_BUTTON = 4;
constexpr UINT DFCS_CAPTIONCLOSE = 0;
constexpr UINT DFCS_CAPTIONMIN = 1;
constexpr UINT DFCS_CAPTIONMAX = 2;
constexpr UINT DFCS_CAPTIONRESTORE = 3;
constexpr UINT DFCS_CAPTIONHELP = 4;
constexpr UINT DFCS_MENUARROW = 0;
constexpr UINT DFCS_MENUCHECK = 1;
constexpr UINT DFCS_MENUBULLET = 2;
constexpr UINT DFCS_SCROLLUP = 0;
constexpr UINT DFCS_SCROLLDOWN = 1;
constexpr UINT DFCS_SCROLLLEFT = 2;
constexpr UINT DFCS_SCROLLRIGHT = 3;
constexpr UINT DFCS_SCROLLCOMBOBOX = 5;
constexpr UINT DFCS_BUTTONCHECK = 0;
constexpr UINT DFCS_BUTTONRADIO = 4;
constexpr UINT DFCS_BUTTON3STATE = 8;
constexpr UINT DFCS_BUTTONPUSH = 0x10;
constexpr UINT DFCS_INACTIVE = 0x100;
constexpr UINT DFCS_PUSHED = 0x200;
constexpr UINT DFCS_CHECKED = 0x400;
constexpr UINT DFCS_FLAT = 0x4000;
PLATFORM_API BOOL WINAPI DrawFrameControl(HDC context, LPRECT area, UINT kind, UINT state);
