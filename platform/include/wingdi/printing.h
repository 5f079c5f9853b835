#pragma once
// How a document is to be printed: what every printer's settings begin with, and what only its driver knows follows.

#include "../windef.h"

#pragma pack(push, 4)
struct DEVMODEW {
  WCHAR dmDeviceName[32];  // the printer's, cut off when it is longer
  WORD dmSpecVersion;
  WORD dmDriverVersion;
  WORD dmSize;         // of this record
  WORD dmDriverExtra;  // bytes behind it
  DWORD dmFields;      // DM_: those that mean something here
  // Lengths are in tenths of a millimetre.
  SHORT dmOrientation;
  SHORT dmPaperSize;
  SHORT dmPaperLength;
  SHORT dmPaperWidth;
  SHORT dmScale;
  SHORT dmCopies;
  SHORT dmDefaultSource;
  SHORT dmPrintQuality;  // dots per inch, or below 0 a quality
  SHORT dmColor;
  SHORT dmDuplex;
  SHORT dmYResolution;
  SHORT dmTTOption;
  SHORT dmCollate;
  WCHAR dmFormName[32];
  WORD dmLogPixels;
  DWORD dmBitsPerPel;
  DWORD dmPelsWidth;
  DWORD dmPelsHeight;
  DWORD dmNup;
  DWORD dmDisplayFrequency;
  DWORD dmICMMethod;
  DWORD dmICMIntent;
  DWORD dmMediaType;
  DWORD dmDitherType;
  DWORD dmReserved1;
  DWORD dmReserved2;
  DWORD dmPanningWidth;
  DWORD dmPanningHeight;
};
#pragma pack(pop)
static_assert(sizeof(DEVMODEW) == 220);
using PDEVMODEW = DEVMODEW*;
using LPDEVMODEW = DEVMODEW*;

constexpr DWORD DM_ORIENTATION = 0x1;
constexpr DWORD DM_PAPERSIZE = 0x2;
constexpr DWORD DM_PAPERLENGTH = 0x4;
constexpr DWORD DM_PAPERWIDTH = 0x8;
constexpr DWORD DM_COPIES = 0x100;
constexpr DWORD DM_DEFAULTSOURCE = 0x200;
constexpr DWORD DM_PRINTQUALITY = 0x400;
constexpr DWORD DM_COLOR = 0x800;
constexpr DWORD DM_DUPLEX = 0x1000;
constexpr DWORD DM_COLLATE = 0x8000;
constexpr DWORD DM_MEDIATYPE = 0x2000000;

constexpr SHORT DMORIENT_PORTRAIT = 1;
constexpr SHORT DMORIENT_LANDSCAPE = 2;
constexpr SHORT DMCOLOR_MONOCHROME = 1;
constexpr SHORT DMCOLOR_COLOR = 2;
constexpr SHORT DMDUP_SIMPLEX = 1;
constexpr SHORT DMPAPER_LETTER = 1;
constexpr SHORT DMPAPER_A4 = 9;
constexpr SHORT DMPAPER_USER = 256;  // of the width and length given
