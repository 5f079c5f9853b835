#pragma once
// What a device context draws with: pens, brushes, palettes, and the calls for objects of all kinds.

#include "../windef.h"

constexpr COLORREF RGB(DWORD red, DWORD green, DWORD blue) {
  return (red & 0xFF) | (green & 0xFF) << 8 | (blue & 0xFF) << 16;
}
constexpr BYTE GetRValue(COLORREF colour) {
  return static_cast<BYTE>(colour);
}
constexpr BYTE GetGValue(COLORREF colour) {
  return static_cast<BYTE>(colour >> 8);
}
constexpr BYTE GetBValue(COLORREF colour) {
  return static_cast<BYTE>(colour >> 16);
}
constexpr COLORREF CLR_INVALID = 0xFFFFFFFF;

/// Answers what was selected before; for a region the kind of it, as SelectClipRgn does. A bitmap can be selected in
/// one context in memory at a time.
PLATFORM_API HGDIOBJ WINAPI SelectObject(HDC context, HGDIOBJ object);
/// Stock objects stay.
PLATFORM_API BOOL WINAPI DeleteObject(HGDIOBJ object);
/// Describes it in a BITMAP or DIBSECTION, LOGPEN, LOGBRUSH, LOGFONTA, or by a palette's count of entries (WORD), as
/// far as the buffer goes. Answers the bytes written; without a buffer those that it takes.
PLATFORM_API int WINAPI GetObjectA(HGDIOBJ object, int size, LPVOID description);

constexpr int WHITE_BRUSH = 0;
constexpr int LTGRAY_BRUSH = 1;
constexpr int GRAY_BRUSH = 2;
constexpr int DKGRAY_BRUSH = 3;
constexpr int BLACK_BRUSH = 4;
constexpr int NULL_BRUSH = 5;
constexpr int HOLLOW_BRUSH = NULL_BRUSH;
constexpr int WHITE_PEN = 6;
constexpr int BLACK_PEN = 7;
constexpr int NULL_PEN = 8;
constexpr int OEM_FIXED_FONT = 10;
constexpr int ANSI_FIXED_FONT = 11;
constexpr int ANSI_VAR_FONT = 12;
constexpr int SYSTEM_FONT = 13;
constexpr int DEVICE_DEFAULT_FONT = 14;
constexpr int DEFAULT_PALETTE = 15;
constexpr int SYSTEM_FIXED_FONT = 16;
constexpr int DEFAULT_GUI_FONT = 17;
PLATFORM_API HGDIOBJ WINAPI GetStockObject(int which);

constexpr UINT PS_SOLID = 0;
constexpr UINT PS_DASH = 1;
constexpr UINT PS_DOT = 2;
constexpr UINT PS_DASHDOT = 3;
constexpr UINT PS_DASHDOTDOT = 4;
constexpr UINT PS_NULL = 5;
struct LOGPEN {
  UINT lopnStyle;
  POINT lopnWidth;  // y means nothing
  COLORREF lopnColor;
};
/// Of width 0 or 1 it draws single pixels; wider ones are solid. Gaps have the background colour, or leave what is
/// there when the background mode is TRANSPARENT.
PLATFORM_API HPEN WINAPI CreatePen(int style, int width, COLORREF colour);

constexpr UINT BS_SOLID = 0;
constexpr UINT BS_NULL = 1;
constexpr UINT BS_HATCHED = 2;
constexpr UINT BS_PATTERN = 3;
constexpr UINT BS_DIBPATTERNPT = 6;
constexpr ULONG_PTR HS_HORIZONTAL = 0;
constexpr ULONG_PTR HS_VERTICAL = 1;
constexpr ULONG_PTR HS_FDIAGONAL = 2;  // falling
constexpr ULONG_PTR HS_BDIAGONAL = 3;  // rising
constexpr ULONG_PTR HS_CROSS = 4;
constexpr ULONG_PTR HS_DIAGCROSS = 5;
struct LOGBRUSH {
  UINT lbStyle;
  COLORREF lbColor;
  ULONG_PTR lbHatch;  // HS_, a bitmap's handle, or the address of a picture in memory
};
/// What lies between the lines of a hatch is like the gaps of a pen.
PLATFORM_API HBRUSH WINAPI CreateBrushIndirect(const LOGBRUSH* description);
PLATFORM_API HBRUSH WINAPI CreateSolidBrush(COLORREF colour);
/// The bitmap's upper left 8 x 8 pixels, side by side; a smaller one is repeated. One of two colours takes the
/// context's text colour for 0 and its background colour for 1. The brush has a copy.
PLATFORM_API HBRUSH WINAPI CreatePatternBrush(HBITMAP pattern);
/// Likewise from a picture in memory: a BITMAPINFO and its rows in one piece.
PLATFORM_API HBRUSH WINAPI CreateDIBPatternBrushPt(LPCVOID packed, UINT usage);

/// A pen that draws like a brush; `styles` are the lengths drawn and left out in turn of PS_USERSTYLE. Cosmetic ones
/// are one pixel wide. The style is one of each kind:
constexpr DWORD PS_USERSTYLE = 7;
constexpr DWORD PS_ALTERNATE = 8;
constexpr DWORD PS_STYLE_MASK = 0xF;
constexpr DWORD PS_ENDCAP_ROUND = 0;
constexpr DWORD PS_ENDCAP_SQUARE = 0x100;
constexpr DWORD PS_ENDCAP_FLAT = 0x200;
constexpr DWORD PS_ENDCAP_MASK = 0xF00;
constexpr DWORD PS_JOIN_ROUND = 0;
constexpr DWORD PS_JOIN_BEVEL = 0x1000;
constexpr DWORD PS_JOIN_MITER = 0x2000;
constexpr DWORD PS_JOIN_MASK = 0xF000;
constexpr DWORD PS_COSMETIC = 0;
constexpr DWORD PS_GEOMETRIC = 0x10000;
constexpr DWORD PS_TYPE_MASK = 0xF0000;
PLATFORM_API HPEN WINAPI ExtCreatePen(DWORD style, DWORD width, const LOGBRUSH* brush, DWORD styleCount,
                                      const DWORD* styles);
/// How far a mitred corner may reach, in line widths.
PLATFORM_API BOOL WINAPI SetMiterLimit(HDC context, FLOAT limit, FLOAT* previous);

struct PALETTEENTRY {
  BYTE peRed;
  BYTE peGreen;
  BYTE peBlue;
  BYTE peFlags;
};
struct LOGPALETTE {
  WORD palVersion;  // 0x300
  WORD palNumEntries;
  PALETTEENTRY palPalEntry[1];
};
PLATFORM_API HPALETTE WINAPI CreatePalette(const LOGPALETTE* description);
/// Answers the one that was selected.
PLATFORM_API HPALETTE WINAPI SelectPalette(HDC context, HPALETTE palette, BOOL inBackground);
/// How many entries the screen took up anew: on a computer of 256 colours all of a palette's that it does not have yet,
/// else none. Other top-level windows hear of a change. No pixel changes: pictures have all colours everywhere.
PLATFORM_API UINT WINAPI RealizePalette(HDC context);
