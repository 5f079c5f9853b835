#pragma once
// Device contexts. Logical coordinates are pixels, counted from the window origin.

#include "../windef.h"

/// In memory: it draws into the bitmap selected in it, at first one of a single black or white pixel.
PLATFORM_API HDC WINAPI CreateCompatibleDC(HDC like);
/// Those of windows go by ReleaseDC and EndPaint.
PLATFORM_API BOOL WINAPI DeleteDC(HDC context);

constexpr int DRIVERVERSION = 0;
constexpr int TECHNOLOGY = 2;
constexpr int HORZSIZE = 4;  // in millimetres, like VERTSIZE
constexpr int VERTSIZE = 6;
constexpr int HORZRES = 8;
constexpr int VERTRES = 10;
constexpr int BITSPIXEL = 12;
constexpr int PLANES = 14;
constexpr int NUMCOLORS = 24;  // -1 for more than 256
constexpr int RASTERCAPS = 38;
constexpr int ASPECTX = 40;
constexpr int ASPECTY = 42;
constexpr int ASPECTXY = 44;
constexpr int LOGPIXELSX = 88;
constexpr int LOGPIXELSY = 90;
constexpr int SIZEPALETTE = 104;  // 256 on a computer of 256 colours, else 0
constexpr int NUMRESERVED = 106;
constexpr int COLORRES = 108;
constexpr int PHYSICALWIDTH = 110;
constexpr int PHYSICALHEIGHT = 111;
constexpr int PHYSICALOFFSETX = 112;
constexpr int PHYSICALOFFSETY = 113;

constexpr int DT_RASDISPLAY = 1;
constexpr int DT_RASPRINTER = 2;
constexpr int RC_BITBLT = 1;
constexpr int RC_PALETTE = 0x100;
constexpr int RC_STRETCHBLT = 0x800;

/// 0 for what the device cannot say.
PLATFORM_API int WINAPI GetDeviceCaps(HDC context, int what);

/// The logical point that lies in the device's corner.
PLATFORM_API BOOL WINAPI SetWindowOrgEx(HDC context, int x, int y, LPPOINT previous);
/// The device's point at which a pattern begins.
PLATFORM_API BOOL WINAPI SetBrushOrgEx(HDC context, int x, int y, LPPOINT previous);

/// Around all that can be drawn on, in logical coordinates. Answers the kind of region, as CombineRgn does.
PLATFORM_API int WINAPI GetClipBox(HDC context, LPRECT box);
/// A copy of the region, in the device's coordinates, limits drawing from now on; null ends that. What a window's
/// picture leaves open to its device context stays the outer limit.
PLATFORM_API int WINAPI SelectClipRgn(HDC context, HRGN region);
