#pragma once
// Bitmaps, and all that copies pixels.

#include "../windef.h"

struct BITMAP {
  LONG bmType;  // 0
  LONG bmWidth;
  LONG bmHeight;
  LONG bmWidthBytes;
  WORD bmPlanes;
  WORD bmBitsPixel;
  LPVOID bmBits;  // of DIB sections
};

constexpr DWORD BI_RGB = 0;
struct BITMAPINFOHEADER {
  DWORD biSize;  // of this header
  LONG biWidth;
  LONG biHeight;  // above 0 the lowest row comes first, below 0 the highest
  WORD biPlanes;  // 1
  WORD biBitCount;
  DWORD biCompression;
  DWORD biSizeImage;
  LONG biXPelsPerMeter;
  LONG biYPelsPerMeter;
  DWORD biClrUsed;  // entries of the colour table; 0: as many as the bits can tell apart
  DWORD biClrImportant;
};
struct RGBQUAD {
  BYTE rgbBlue;
  BYTE rgbGreen;
  BYTE rgbRed;
  BYTE rgbReserved;
};
struct BITMAPINFO {
  BITMAPINFOHEADER bmiHeader;
  RGBQUAD bmiColors[1];
};
struct DIBSECTION {
  BITMAP dsBm;
  BITMAPINFOHEADER dsBmih;
  DWORD dsBitfields[3];
  HANDLE dshSection;
  DWORD dsOffset;
};

/// Black.
PLATFORM_API HBITMAP WINAPI CreateCompatibleBitmap(HDC like, int width, int height);
/// Of 1 or 32 bits a pixel. Rows come from the top, each of whole WORDs; without bits it is black.
PLATFORM_API HBITMAP WINAPI CreateBitmap(int width, int height, UINT planes, UINT bitsPerPixel, LPCVOID bits);

constexpr UINT DIB_RGB_COLORS = 0;
/// A black bitmap whose rows, each of whole DWORDs, the program reads and writes itself, too. No section: it must be
/// null.
PLATFORM_API HBITMAP WINAPI CreateDIBSection(HDC context, const BITMAPINFO* info, UINT usage, LPVOID* bits,
                                             HANDLE section, DWORD offset);
/// Of the DIB section selected in the context. Answers how many there are from `first` on, at most `count`.
PLATFORM_API UINT WINAPI GetDIBColorTable(HDC context, UINT first, UINT count, RGBQUAD* colours);
/// Rows of a bitmap in the form that the header asks for, counted as that form orders them; a colour table is filled
/// in. Without `bits` it only completes the header, whose bit count may be 0 then. Answers the rows.
PLATFORM_API int WINAPI GetDIBits(HDC context, HBITMAP bitmap, UINT firstRow, UINT rows, LPVOID bits,
                                  BITMAPINFO* info, UINT usage);

// Raster operations: how brush, source and what is there become what will be.
constexpr DWORD SRCCOPY = 0x00CC0020;
constexpr DWORD SRCPAINT = 0x00EE0086;     // source | there
constexpr DWORD SRCAND = 0x008800C6;       // source & there
constexpr DWORD SRCINVERT = 0x00660046;    // source ^ there
constexpr DWORD SRCERASE = 0x00440328;     // source & ~there
constexpr DWORD NOTSRCCOPY = 0x00330008;   // ~source
constexpr DWORD NOTSRCERASE = 0x001100A6;  // ~(source | there)
constexpr DWORD MERGECOPY = 0x00C000CA;    // brush & source
constexpr DWORD MERGEPAINT = 0x00BB0226;   // ~source | there
constexpr DWORD PATCOPY = 0x00F00021;      // brush
constexpr DWORD PATPAINT = 0x00FB0A09;     // brush | ~source | there
constexpr DWORD PATINVERT = 0x005A0049;    // brush ^ there
constexpr DWORD DSTINVERT = 0x00550009;    // ~there
constexpr DWORD BLACKNESS = 0x00000042;
constexpr DWORD WHITENESS = 0x00FF0062;

/// With the context's brush.
PLATFORM_API BOOL WINAPI PatBlt(HDC context, int x, int y, int width, int height, DWORD operation);
/// From a bitmap of two colours 0 becomes the text colour of `to`, 1 its background colour; in one of two colours what
/// has the background colour of `from` becomes 1.
PLATFORM_API BOOL WINAPI BitBlt(HDC to, int x, int y, int width, int height, HDC from, int fromX, int fromY,
                                DWORD operation);

constexpr WORD CA_NEGATIVE = 1;
/// How HALFTONE changes colours.
struct COLORADJUSTMENT {
  WORD caSize;
  WORD caFlags;
  WORD caIlluminantIndex;
  WORD caRedGamma;  // 10000: unchanged
  WORD caGreenGamma;
  WORD caBlueGamma;
  WORD caReferenceBlack;  // 0
  WORD caReferenceWhite;  // 10000
  SHORT caContrast;       // 0: unchanged, like those below
  SHORT caBrightness;
  SHORT caColorfulness;
  SHORT caRedGreenTint;
};
static_assert(sizeof(COLORADJUSTMENT) == 24);
PLATFORM_API BOOL WINAPI SetColorAdjustment(HDC context, const COLORADJUSTMENT* adjustment);

constexpr int BLACKONWHITE = 1;
constexpr int WHITEONBLACK = 2;
constexpr int COLORONCOLOR = 3;
constexpr int HALFTONE = 4;
/// Only HALFTONE mixes colours, the others choose pixels. Answers the previous mode.
PLATFORM_API int WINAPI SetStretchBltMode(HDC context, int mode);
/// Widths and heights below 0 mirror.
PLATFORM_API BOOL WINAPI StretchBlt(HDC to, int x, int y, int width, int height, HDC from, int fromX,
                                    int fromY, int fromWidth, int fromHeight, DWORD operation);
/// From a picture in memory, pixel for pixel. `bits` has `rows` of its rows, the first one being number `firstRow` of
/// the picture, whose height the header has. `fromY` counts from the lowest row. Answers the rows.
PLATFORM_API int WINAPI SetDIBitsToDevice(HDC to, int x, int y, DWORD width, DWORD height, int fromX,
                                          int fromY, UINT firstRow, UINT rows, LPCVOID bits,
                                          const BITMAPINFO* info, UINT usage);
/// From a picture in memory; `fromY` counts from its lowest row. Answers its rows, 0 when it fails.
PLATFORM_API int WINAPI StretchDIBits(HDC to, int x, int y, int width, int height, int fromX, int fromY,
                                      int fromWidth, int fromHeight, LPCVOID bits, const BITMAPINFO* info,
                                      UINT usage, DWORD operation);
