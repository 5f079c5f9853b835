#pragma once
// Surfaces, and what is drawn on them and with what.

#include "../wingdi.h"

using FLONG = ULONG;
// Two raster operations of a byte each: the lower one where the mask is set, or without one.
using ROP4 = ULONG;
using MIX = ULONG;  // likewise two binary ones, R2_; the upper byte is for the background
using FIX = LONG;   // in sixteenths
using HGLYPH = ULONG;
using HSURF = HANDLE;
using HDEV = HANDLE;
using DHPDEV = HANDLE;  // the driver's own
using DHSURF = HANDLE;  // likewise
using POINTL = POINT;
using SIZEL = SIZE;
using RECTL = RECT;
struct POINTFIX {
  FIX x;
  FIX y;
};

// ---- surfaces -------------------------------------------------------------------------------------------

constexpr ULONG BMF_1BPP = 1;
constexpr ULONG BMF_4BPP = 2;
constexpr ULONG BMF_8BPP = 3;
constexpr ULONG BMF_16BPP = 4;
constexpr ULONG BMF_24BPP = 5;
constexpr ULONG BMF_32BPP = 6;
constexpr USHORT BMF_TOPDOWN = 1;

constexpr USHORT STYPE_BITMAP = 0;
constexpr USHORT STYPE_DEVICE = 1;  // without bits

struct SURFOBJ {
  DHSURF dhsurf;
  HSURF hsurf;
  DHPDEV dhpdev;
  HDEV hdev;
  SIZEL sizlBitmap;
  ULONG cjBits;
  PVOID pvBits;
  PVOID pvScan0;  // the uppermost row
  LONG lDelta;    // from a row to the one below, in bytes
  ULONG iUniq;
  ULONG iBitmapFormat;  // BMF_
  USHORT iType;         // STYPE_
  USHORT fjBitmap;
};

// ---- colours and brushes --------------------------------------------------------------------------------

constexpr ULONG XO_SRCPALETTE = 1;
constexpr ULONG XO_DESTPALETTE = 2;
constexpr ULONG XO_DESTDCPALETTE = 3;
constexpr FLONG XO_TRIVIAL = 1;
constexpr FLONG XO_TABLE = 2;

/// From a source's colours to those of the target.
struct XLATEOBJ {
  ULONG iUniq;
  FLONG flXlate;  // XO_TRIVIAL, XO_TABLE
  USHORT iSrcType;
  USHORT iDstType;
  ULONG cEntries;  // of a source with a colour table
  ULONG* pulXlate;
};

constexpr ULONG kNoSolidColor = 0xFFFFFFFF;
/// Hatches and patterns have no solid colour: the driver asks BRUSHOBJ_pvGetRbrush for what it has made of them.
struct BRUSHOBJ {
  ULONG iSolidColor;
  PVOID pvRbrush;
  FLONG flColorType;
};

// ---- clip regions and paths -----------------------------------------------------------------------------

constexpr BYTE DC_TRIVIAL = 0;
constexpr BYTE DC_RECT = 1;
constexpr BYTE DC_COMPLEX = 3;
struct CLIPOBJ {
  ULONG iUniq;  // of a region of several rectangles: changes with it, and is never 0
  RECTL rclBounds;
  BYTE iDComplexity;
  BYTE iFComplexity;
  BYTE iMode;
  BYTE fjOptions;
};

constexpr FLONG PO_BEZIERS = 1;
struct PATHOBJ {
  FLONG fl;
  ULONG cCurves;
};
constexpr FLONG PD_BEGINSUBPATH = 1;
constexpr FLONG PD_ENDSUBPATH = 2;
constexpr FLONG PD_RESETSTYLE = 4;
constexpr FLONG PD_CLOSEFIGURE = 8;
constexpr FLONG PD_BEZIERS = 16;
struct PATHDATA {
  FLONG flags;
  ULONG count;
  POINTFIX* pptfx;
};
constexpr FLONG FP_ALTERNATEMODE = 1;
constexpr FLONG FP_WINDINGMODE = 2;

struct XFORMOBJ {
  ULONG ulReserved;
};
constexpr ULONG GX_IDENTITY = 0;
constexpr ULONG GX_SCALE = 2;
constexpr ULONG GX_GENERAL = 3;
struct XFORML {
  FLOAT eM11;
  FLOAT eM12;
  FLOAT eM21;
  FLOAT eM22;
  FLOAT eDx;
  FLOAT eDy;
};

constexpr FLONG LA_GEOMETRIC = 1;
constexpr FLONG LA_ALTERNATE = 2;
constexpr FLONG LA_STARTGAP = 4;
constexpr ULONG JOIN_ROUND = 0;
constexpr ULONG JOIN_BEVEL = 1;
constexpr ULONG JOIN_MITER = 2;
constexpr ULONG ENDCAP_ROUND = 0;
constexpr ULONG ENDCAP_SQUARE = 1;
constexpr ULONG ENDCAP_BUTT = 2;
/// `e` for geometric lines, in the program's units; `l` for cosmetic ones, in dots.
union FLOAT_LONG {
  FLOAT e;
  LONG l;
};
struct LINEATTRS {
  FLONG fl;
  ULONG iJoin;
  ULONG iEndCap;
  FLOAT_LONG elWidth;
  FLOAT eMiterLimit;
  ULONG cstyle;
  FLOAT_LONG* pstyle;
  FLOAT_LONG elStyleState;
};

// ---- texts ----------------------------------------------------------------------------------------------

struct GLYPHBITS {
  POINTL ptlOrigin;  // from the glyph's place to the upper left corner
  SIZEL sizlBitmap;
  BYTE aj[1];  // one bit a dot, rows of whole bytes
};
union GLYPHDEF {
  GLYPHBITS* pgb;
  PATHOBJ* ppo;
};
struct GLYPHPOS {
  HGLYPH hg;
  GLYPHDEF* pgdf;
  POINTL ptl;
};
struct STROBJ {
  ULONG cGlyphs;
  FLONG flAccel;
  ULONG ulCharInc;  // 0, or the same way from each glyph to the next
  RECTL rclBkGround;
  GLYPHPOS* pgp;  // may be null: then they are enumerated
  LPWSTR pwszOrg;
};

constexpr FLONG FO_TYPE_RASTER = 1;
constexpr FLONG FO_TYPE_DEVICE = 2;
constexpr FLONG FO_TYPE_TRUETYPE = 4;
constexpr FLONG FO_SIM_BOLD = 0x2000;
constexpr FLONG FO_SIM_ITALIC = 0x4000;
struct FONTOBJ {
  ULONG iUniq;
  ULONG iFace;
  ULONG cxMax;
  FLONG flFontType;
  ULONG_PTR iTTUniq;
  ULONG_PTR iFile;
  SIZE sizLogResPpi;
  ULONG ulStyleSize;
  PVOID pvConsumer;
  PVOID pvProducer;
};

constexpr USHORT FM_SEL_ITALIC = 1;
constexpr USHORT FM_SEL_UNDERSCORE = 2;
constexpr USHORT FM_SEL_STRIKEOUT = 0x10;
constexpr USHORT FM_SEL_BOLD = 0x20;
struct PANOSE {
  BYTE values[10];
};
/// Of a font, in the units that it was designed in. The names lie behind the record, at so many bytes from its
/// beginning.
struct IFIMETRICS {
  ULONG cjThis;
  LONG dpwszFamilyName;
  LONG dpwszStyleName;
  LONG dpwszFaceName;
  LONG dpwszUniqueName;
  BYTE jWinCharSet;
  BYTE jWinPitchAndFamily;
  USHORT usWinWeight;
  USHORT fsSelection;  // FM_SEL_
  SHORT fwdUnitsPerEm;
  SHORT fwdWinAscender;
  SHORT fwdWinDescender;
  SHORT fwdAveCharWidth;
  SHORT fwdMaxCharInc;
  CHAR achVendId[4];
  ULONG ulPanoseCulture;
  PANOSE panose;
};
