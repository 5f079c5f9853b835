#pragma once
// What drivers call. Surfaces are drawn on as they lie in memory, whatever the driver does for them itself.

#include "device.h"

PLATFORM_API HANDLE WINAPI EngLoadModule(LPWSTR path);
PLATFORM_API VOID WINAPI EngFreeModule(HANDLE module);

// ---- surfaces -------------------------------------------------------------------------------------------

/// Without bits: all that is drawn on it must go to the driver.
PLATFORM_API HSURF WINAPI EngCreateDeviceSurface(DHSURF surface, SIZEL size, ULONG format);
/// Black. A width of 0 bytes is as wide as the rows need; `bits` null: the system's own memory.
PLATFORM_API HBITMAP WINAPI EngCreateBitmap(SIZEL size, LONG rowSize, ULONG format, FLONG flags, PVOID bits);
constexpr FLONG HOOK_BITBLT = 0x1;
constexpr FLONG HOOK_STRETCHBLT = 0x2;
constexpr FLONG HOOK_TEXTOUT = 0x8;
constexpr FLONG HOOK_STROKEPATH = 0x20;
constexpr FLONG HOOK_FILLPATH = 0x40;
constexpr FLONG HOOK_STROKEANDFILLPATH = 0x80;
constexpr FLONG HOOK_COPYBITS = 0x400;
constexpr FLONG HOOK_STRETCHBLTROP = 0x2000;
/// It belongs to that device from now on, and has its colours. `hooks` says what the driver draws itself.
PLATFORM_API BOOL WINAPI EngAssociateSurface(HSURF surface, HDEV device, FLONG hooks);
PLATFORM_API SURFOBJ* WINAPI EngLockSurface(HSURF surface);
PLATFORM_API VOID WINAPI EngUnlockSurface(SURFOBJ* surface);
PLATFORM_API BOOL WINAPI EngDeleteSurface(HSURF surface);
/// It holds a part of the page at a time: see DrvStartBanding.
PLATFORM_API BOOL WINAPI EngMarkBandingSurface(HSURF surface);
/// Whether the document was cancelled.
PLATFORM_API BOOL WINAPI EngCheckAbort(SURFOBJ* surface);

constexpr ULONG PAL_INDEXED = 1;
constexpr ULONG PAL_RGB = 4;  // a colour's low byte is red
constexpr ULONG PAL_BGR = 8;
PLATFORM_API HPALETTE WINAPI EngCreatePalette(ULONG mode, ULONG count, ULONG* colours, FLONG red, FLONG green,
                                              FLONG blue);
PLATFORM_API BOOL WINAPI EngDeletePalette(HPALETTE palette);

// ---- drawing: as the driver's functions of the same names -----------------------------------------------

PLATFORM_API BOOL WINAPI EngEraseSurface(SURFOBJ* surface, RECTL* area, ULONG colour);
PLATFORM_API PFN_DrvBitBlt EngBitBlt;
PLATFORM_API PFN_DrvStretchBlt EngStretchBlt;
PLATFORM_API PFN_DrvStretchBltROP EngStretchBltROP;
PLATFORM_API PFN_DrvCopyBits EngCopyBits;
PLATFORM_API PFN_DrvTextOut EngTextOut;
PLATFORM_API PFN_DrvFillPath EngFillPath;
PLATFORM_API PFN_DrvStrokePath EngStrokePath;
PLATFORM_API PFN_DrvStrokeAndFillPath EngStrokeAndFillPath;

// ---- the system's objects -------------------------------------------------------------------------------

/// Memory for what the driver makes of a brush; it goes with the brush.
PLATFORM_API PVOID WINAPI BRUSHOBJ_pvAllocRbrush(BRUSHOBJ* brush, ULONG size);
/// Calls DrvRealizeBrush when the driver has not made anything of it yet. Null when that fails.
PLATFORM_API PVOID WINAPI BRUSHOBJ_pvGetRbrush(BRUSHOBJ* brush);
/// The caller gives it to EngDeletePath.
PLATFORM_API PATHOBJ* WINAPI CLIPOBJ_ppoGetPath(CLIPOBJ* clip);
PLATFORM_API VOID WINAPI EngDeletePath(PATHOBJ* path);
PLATFORM_API VOID WINAPI PATHOBJ_vEnumStart(PATHOBJ* path);
/// The next part; FALSE with the last one.
PLATFORM_API BOOL WINAPI PATHOBJ_bEnum(PATHOBJ* path, PATHDATA* data);
PLATFORM_API ULONG WINAPI XLATEOBJ_iXlate(XLATEOBJ* colours, ULONG colour);
PLATFORM_API ULONG WINAPI XLATEOBJ_cGetPalette(XLATEOBJ* colours, ULONG which, ULONG count, ULONG* palette);
PLATFORM_API VOID WINAPI STROBJ_vEnumStart(STROBJ* text);
/// The next glyphs; FALSE with the last ones.
PLATFORM_API BOOL WINAPI STROBJ_bEnum(STROBJ* text, ULONG* count, GLYPHPOS** glyphs);
PLATFORM_API IFIMETRICS* WINAPI FONTOBJ_pifi(FONTOBJ* font);
PLATFORM_API XFORMOBJ* WINAPI FONTOBJ_pxoGetXform(FONTOBJ* font);
constexpr ULONG FO_GLYPHBITS = 1;
constexpr ULONG FO_PATHOBJ = 2;
/// Fills `glyphs` with GLYPHDEF*. Answers how many.
PLATFORM_API ULONG WINAPI FONTOBJ_cGetGlyphs(FONTOBJ* font, ULONG mode, ULONG count, HGLYPH* handles,
                                             PVOID* glyphs);
PLATFORM_API ULONG WINAPI XFORMOBJ_iGetXform(XFORMOBJ* transform, XFORML* matrix);
