#pragma once
// Lines and shapes, by the context's pen and brush.

#include "../windef.h"

PLATFORM_API BOOL WINAPI MoveToEx(HDC context, int x, int y, LPPOINT previous);
/// Up to that point, which is not drawn but where the next line begins.
PLATFORM_API BOOL WINAPI LineTo(HDC context, int x, int y);
PLATFORM_API BOOL WINAPI Polyline(HDC context, const POINT* points, int count);
PLATFORM_API BOOL WINAPI PolylineTo(HDC context, const POINT* points, DWORD count);
/// Three points for each curve: the two that it is drawn towards, and its end. PolyBezier begins with one more.
PLATFORM_API BOOL WINAPI PolyBezier(HDC context, const POINT* points, DWORD count);
PLATFORM_API BOOL WINAPI PolyBezierTo(HDC context, const POINT* points, DWORD count);

/// Outlined, its inside filled. Right and bottom lie just outside.
PLATFORM_API BOOL WINAPI Rectangle(HDC context, int left, int top, int right, int bottom);
PLATFORM_API BOOL WINAPI Ellipse(HDC context, int left, int top, int right, int bottom);
PLATFORM_API BOOL WINAPI Polygon(HDC context, const POINT* points, int count);

constexpr int ALTERNATE = 1;
constexpr int WINDING = 2;
/// What is inside where outlines cross. Answers the previous mode.
PLATFORM_API int WINAPI SetPolyFillMode(HDC context, int mode);

// How pens and brushes change what is there (D) by their own colour (P).
constexpr int R2_BLACK = 1;
constexpr int R2_NOTMERGEPEN = 2;   // ~(P | D)
constexpr int R2_MASKNOTPEN = 3;    // ~P & D
constexpr int R2_NOTCOPYPEN = 4;    // ~P
constexpr int R2_MASKPENNOT = 5;    // P & ~D
constexpr int R2_NOT = 6;           // ~D
constexpr int R2_XORPEN = 7;        // P ^ D
constexpr int R2_NOTMASKPEN = 8;    // ~(P & D)
constexpr int R2_MASKPEN = 9;       // P & D
constexpr int R2_NOTXORPEN = 10;    // ~(P ^ D)
constexpr int R2_NOP = 11;          // D
constexpr int R2_MERGENOTPEN = 12;  // ~P | D
constexpr int R2_COPYPEN = 13;      // P
constexpr int R2_MERGEPENNOT = 14;  // P | ~D
constexpr int R2_MERGEPEN = 15;     // P | D
constexpr int R2_WHITE = 16;
PLATFORM_API int WINAPI SetROP2(HDC context, int operation);

// ---- paths ----------------------------------------------------------------------------------------------
// Between BeginPath and EndPath lines and shapes, but no texts, are collected instead of drawn. The path is used up by
// the first call below that takes it.

PLATFORM_API BOOL WINAPI BeginPath(HDC context);
PLATFORM_API BOOL WINAPI CloseFigure(HDC context);
PLATFORM_API BOOL WINAPI EndPath(HDC context);
PLATFORM_API BOOL WINAPI AbortPath(HDC context);
PLATFORM_API BOOL WINAPI FillPath(HDC context);
PLATFORM_API BOOL WINAPI StrokePath(HDC context);
PLATFORM_API BOOL WINAPI StrokeAndFillPath(HDC context);
/// Its inside becomes part of the clip region as CombineRgn does it.
PLATFORM_API BOOL WINAPI SelectClipPath(HDC context, int how);
