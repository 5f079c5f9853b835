/*
 * Declares the binary agreement between a printer's driver and the graphics system; nothing here
 * runs by itself. A driver hands over a DRVENABLEDATA, whose table pairs numbers with functions,
 * and each number has a PFN_ type that tells how to call its function. DrvEnablePDEV fills GDIINFO
 * and DEVINFO and answers a DHPDEV, from which DrvEnableSurface makes the surface that drawing,
 * pages and documents work on. Numbers, parameter order and record layouts have to stay as they
 * are, for a driver built separately relies on them.
 */
#pragma once
// What the driver says of itself and its devices, and the functions that it offers.

#include "objects.h"

using PFN = LONG_PTR(CALLBACK*)();
// PFN is only a common shape to store. The function has to be cast back to a pointer to the PFN_
// type of its number before the call; a wrong pairing compiles and passes the wrong arguments.
struct DRVFN {
  ULONG iFunc;  // INDEX_
  PFN pfn;
};
struct DRVENABLEDATA {
  ULONG iDriverVersion;
  // Entries in pdrvfn, not bytes. Each entry carries its own number, so a position in the table
  // means nothing.
  ULONG c;
  DRVFN* pdrvfn;
};
constexpr ULONG DDI_DRIVER_VERSION_NT5 = 0x20000;

/// Colours by their place in the CIE's diagram, times 10000.
struct CIECHROMA {
  // A white point at x = 0.3127 is stored as 3127.
  LONG x;
  LONG y;
  LONG Y;
};
struct COLORINFO {
  CIECHROMA Red;
  CIECHROMA Green;
  CIECHROMA Blue;
  CIECHROMA Cyan;
  CIECHROMA Magenta;
  CIECHROMA Yellow;
  CIECHROMA AlignmentWhite;
  LONG RedGamma;
  LONG GreenGamma;
  LONG BlueGamma;
  LONG MagentaInCyanDye;
  LONG YellowInCyanDye;
  LONG CyanInMagentaDye;
  LONG YellowInMagentaDye;
  LONG CyanInYellowDye;
  LONG MagentaInYellowDye;
};
/// What GetDeviceCaps answers, and how colours are mixed.
struct GDIINFO {
  ULONG ulVersion;
  ULONG ulTechnology;
  ULONG ulHorzSize;  // in millimetres, like ulVertSize
  ULONG ulVertSize;
  // In pixels of the printable area, not of the sheet. At 600 dots per inch, 8 inches give 4800
  // here and 203 in ulHorzSize.
  ULONG ulHorzRes;
  ULONG ulVertRes;
  ULONG cBitsPixel;
  ULONG cPlanes;
  ULONG ulNumColors;
  ULONG flRaster;
  ULONG ulLogPixelsX;
  ULONG ulLogPixelsY;
  ULONG flTextCaps;
  ULONG ulDACRed;
  ULONG ulDACGreen;
  ULONG ulDACBlue;
  ULONG ulAspectX;
  ULONG ulAspectY;
  ULONG ulAspectXY;
  LONG xStyleStep;
  LONG yStyleStep;
  LONG denStyleStep;
  // From the sheet's corner to the printable area, in pixels; szlPhysSize is the whole sheet in
  // the same unit.
  POINTL ptlPhysOffset;
  SIZEL szlPhysSize;
  ULONG ulNumPalReg;
  COLORINFO ciDevice;
  ULONG ulDevicePelsDPI;
  ULONG ulPrimaryOrder;
  ULONG ulHTPatternSize;
  ULONG ulHTOutputFormat;
  ULONG flHTFlags;
  ULONG ulVRefresh;
  ULONG ulBltAlignment;
  ULONG ulPanningHorzRes;
  ULONG ulPanningVertRes;
  ULONG xPanningAlignment;
  ULONG yPanningAlignment;
  ULONG cxHTPat;
  ULONG cyHTPat;
  DWORD pHTPatA;  // drivers of patterns of their own would need wider ones
  DWORD pHTPatB;
  DWORD pHTPatC;
  ULONG flShadeBlend;
  ULONG ulPhysicalPixelCharacteristics;
  ULONG ulPhysicalPixelGamma;
};
// The fields before pHTPatA take 280 bytes, its three DWORDs 12, and the last three fields 12.
// Pointers of 8 bytes in those places would give 316, padded to 320, and shift all that follows
// them.
static_assert(sizeof(GDIINFO) == 304);

struct DEVINFO {
  FLONG flGraphicsCaps;
  LOGFONTW lfDefaultFont;
  LOGFONTW lfAnsiVarFont;
  LOGFONTW lfAnsiFixFont;
  ULONG cFonts;
  ULONG iDitherFormat;  // BMF_ of what can be drawn on
  USHORT cxDither;
  USHORT cyDither;
  HPALETTE hpalDefault;
  FLONG flGraphicsCaps2;
};
// Belongs in flGraphicsCaps, not flGraphicsCaps2, whose bits have meanings of their own.
constexpr FLONG GCAPS_DONTJOURNAL = 0x2000;

constexpr ULONG DRVQUERY_USERMODE = 1;
/// DrvEndDoc: the program, or a person, does not want the document any more.
constexpr FLONG ED_ABORTDOC = 1;

// Each function of a driver: its number, and what it looks like. The driver's table leaves out those it has not.

constexpr ULONG INDEX_DrvEnablePDEV = 0;
using PFN_DrvEnablePDEV = DHPDEV WINAPI(DEVMODEW* settings, LPWSTR port, ULONG patternCount, HSURF* patterns,
                                        ULONG gdiInfoSize, ULONG* gdiInfo, ULONG devInfoSize,
                                        DEVINFO* devInfo, HDEV device, LPWSTR name, HANDLE printer);
constexpr ULONG INDEX_DrvCompletePDEV = 1;
using PFN_DrvCompletePDEV = VOID WINAPI(DHPDEV device, HDEV handle);
constexpr ULONG INDEX_DrvDisablePDEV = 2;
using PFN_DrvDisablePDEV = VOID WINAPI(DHPDEV device);
constexpr ULONG INDEX_DrvEnableSurface = 3;
using PFN_DrvEnableSurface = HSURF WINAPI(DHPDEV device);
constexpr ULONG INDEX_DrvDisableSurface = 4;
using PFN_DrvDisableSurface = VOID WINAPI(DHPDEV device);
// Both devices exist during this call, so it is the place to carry the state of the running
// document over from the old one.
constexpr ULONG INDEX_DrvResetPDEV = 7;
/// A document goes on with other settings, on the new device.
using PFN_DrvResetPDEV = BOOL WINAPI(DHPDEV before, DHPDEV now);

/// `hatch` is HS_, or HS_DDI_MAX for a pattern; with RB_DITHERCOLOR it holds a colour that the device has to mix.
constexpr ULONG HS_DDI_MAX = 6;
// Test this bit before comparing with HS_DDI_MAX, or the colour passes for a huge hatch number.
// 0x80336699 carries the colour 0x336699 in its low 24 bits.
constexpr ULONG RB_DITHERCOLOR = 0x80000000;
constexpr ULONG INDEX_DrvRealizeBrush = 12;
using PFN_DrvRealizeBrush = BOOL WINAPI(BRUSHOBJ* brush, SURFOBJ* target, SURFOBJ* pattern, SURFOBJ* mask,
                                        XLATEOBJ* colours, ULONG hatch);
constexpr ULONG INDEX_DrvDitherColor = 13;
using PFN_DrvDitherColor = ULONG WINAPI(DHPDEV device, ULONG mode, ULONG colour, ULONG* pattern);
// A MIX holds two operations: the low byte for the foreground, the next for the background. 0x0D0D
// is R2_COPYPEN for both.
constexpr ULONG INDEX_DrvStrokePath = 14;
using PFN_DrvStrokePath = BOOL WINAPI(SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, XFORMOBJ* transform,
                                      BRUSHOBJ* brush, POINTL* brushOrigin, LINEATTRS* line, MIX mix);
constexpr ULONG INDEX_DrvFillPath = 15;
using PFN_DrvFillPath = BOOL WINAPI(SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, BRUSHOBJ* brush,
                                    POINTL* brushOrigin, MIX mix, FLONG options);
constexpr ULONG INDEX_DrvStrokeAndFillPath = 16;
using PFN_DrvStrokeAndFillPath = BOOL WINAPI(SURFOBJ* to, PATHOBJ* path, CLIPOBJ* clip, XFORMOBJ* transform,
                                             BRUSHOBJ* stroke, LINEATTRS* line, BRUSHOBJ* fill,
                                             POINTL* brushOrigin, MIX fillMix, FLONG options);
// The low byte of the operation applies where the mask is 1, the high byte where it is 0. 0xCCCC
// copies everywhere, 0xAACC copies only under the mask's ones and leaves the rest. An operation
// that needs no source, such as 0xF0F0, can come with a null one.
constexpr ULONG INDEX_DrvBitBlt = 18;
using PFN_DrvBitBlt = BOOL WINAPI(SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip, XLATEOBJ* colours,
                                  RECTL* area, POINTL* corner, POINTL* maskCorner, BRUSHOBJ* brush,
                                  POINTL* brushOrigin, ROP4 operation);
// The plain case of DrvBitBlt, as with 0xCCCC: hence no mask, brush or operation.
constexpr ULONG INDEX_DrvCopyBits = 19;
using PFN_DrvCopyBits = BOOL WINAPI(SURFOBJ* to, SURFOBJ* from, CLIPOBJ* clip, XLATEOBJ* colours, RECTL* area,
                                    POINTL* corner);
constexpr ULONG INDEX_DrvStretchBlt = 20;
using PFN_DrvStretchBlt = BOOL WINAPI(SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                                      XLATEOBJ* colours, COLORADJUSTMENT* adjustment, POINTL* halftoneOrigin,
                                      RECTL* area, RECTL* part, POINTL* maskCorner, ULONG mode);
// Takes the parameters of DrvStretchBlt in the same order, then a brush and an operation.
constexpr ULONG INDEX_DrvStretchBltROP = 69;
using PFN_DrvStretchBltROP = BOOL WINAPI(SURFOBJ* to, SURFOBJ* from, SURFOBJ* mask, CLIPOBJ* clip,
                                         XLATEOBJ* colours, COLORADJUSTMENT* adjustment,
                                         POINTL* halftoneOrigin, RECTL* area, RECTL* part, POINTL* maskCorner,
                                         ULONG mode, BRUSHOBJ* brush, DWORD operation);
// A null paper rectangle means that no background is painted, and paperBrush then has no use.
constexpr ULONG INDEX_DrvTextOut = 23;
using PFN_DrvTextOut = BOOL WINAPI(SURFOBJ* to, STROBJ* text, FONTOBJ* font, CLIPOBJ* clip, RECTL* extra,
                                   RECTL* paper, BRUSHOBJ* brush, BRUSHOBJ* paperBrush, POINTL* brushOrigin,
                                   MIX mix);
constexpr ULONG INDEX_DrvEscape = 24;
using PFN_DrvEscape = ULONG WINAPI(SURFOBJ* surface, ULONG code, ULONG inputSize, PVOID input,
                                   ULONG outputSize, PVOID output);

constexpr ULONG INDEX_DrvSendPage = 32;
using PFN_DrvSendPage = BOOL WINAPI(SURFOBJ* surface);
constexpr ULONG INDEX_DrvStartPage = 33;
using PFN_DrvStartPage = BOOL WINAPI(SURFOBJ* surface);
// The numbers do not follow the order of calls: a document runs through 35, 33, 32 and then 34.
constexpr ULONG INDEX_DrvEndDoc = 34;
using PFN_DrvEndDoc = BOOL WINAPI(SURFOBJ* surface, FLONG flags);
constexpr ULONG INDEX_DrvStartDoc = 35;
using PFN_DrvStartDoc = BOOL WINAPI(SURFOBJ* surface, LPWSTR name, DWORD job);
constexpr ULONG INDEX_DrvGetGlyphMode = 37;
using PFN_DrvGetGlyphMode = ULONG WINAPI(DHPDEV device, FONTOBJ* font);
// For a surface smaller than its page. This gives the first band's origin, and DrvNextBand
// finishes a band and gives the next one. With bands 2048 high, a page of 6000 has them at 0, 2048
// and 4096.
constexpr ULONG INDEX_DrvStartBanding = 57;
using PFN_DrvStartBanding = BOOL WINAPI(SURFOBJ* surface, POINTL* origin);
constexpr ULONG INDEX_DrvNextBand = 58;
/// (-1, -1) behind a page's last band.
using PFN_DrvNextBand = BOOL WINAPI(SURFOBJ* surface, POINTL* origin);
// Takes the device and no surface, so the answer cannot rely on one being there.
constexpr ULONG INDEX_DrvQuerySpoolType = 62;
using PFN_DrvQuerySpoolType = BOOL WINAPI(DHPDEV device, LPWSTR datatype);
