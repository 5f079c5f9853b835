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

// ---- documents ------------------------------------------------------------------------------------------
//
//   CreateDCW   StartDocW   StartPage  drawing  EndPage   ...   EndDoc   DeleteDC
//
// What a context draws with stays from page to page.

/// Of a printer, by its name; the driver's name and `output` are of no importance. Without settings it takes the
/// printer's own. Null when there is no such printer, or its driver cannot be used.
PLATFORM_API HDC WINAPI CreateDCW(LPCWSTR driver, LPCWSTR printer, LPCWSTR output, const DEVMODEW* settings);
/// Between two pages, or before the document: the context goes on with other settings, and with a new context's state.
/// Null: it stays as it was.
PLATFORM_API HDC WINAPI ResetDCW(HDC context, const DEVMODEW* settings);

struct DOCINFOW {
  int cbSize;
  LPCWSTR lpszDocName;
  LPCWSTR lpszOutput;  // a file instead of the printer's port, or null
  LPCWSTR lpszDatatype;
  DWORD fwType;
};
constexpr int SP_ERROR = -1;
/// Answers the job's number. This and the four calls below answer 0 or less when they fail.
PLATFORM_API int WINAPI StartDocW(HDC context, const DOCINFOW* document);
PLATFORM_API int WINAPI StartPage(HDC context);
PLATFORM_API int WINAPI EndPage(HDC context);
/// The document goes to the printer. It is lost when this fails.
PLATFORM_API int WINAPI EndDoc(HDC context);
PLATFORM_API int WINAPI AbortDoc(HDC context);

constexpr int NEXTBAND = 3;
constexpr int QUERYESCSUPPORT = 8;
constexpr int SETCOPYCOUNT = 17;
constexpr int PASSTHROUGH = 19;
/// For the driver itself. Answers 0 for what it does not know.
PLATFORM_API int WINAPI ExtEscape(HDC context, int code, int inputSize, LPCSTR input, int outputSize,
                                  LPSTR output);
/// NEXTBAND fills a RECT with the part of the page to be drawn next, empty behind the last one: a program that asks for
/// it draws the whole page each time, and what lies outside is left out. All others are ExtEscape's.
PLATFORM_API int WINAPI Escape(HDC context, int code, int inputSize, LPCSTR input, LPVOID output);

// ---- values of the settings -----------------------------------------------------------------------------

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
constexpr SHORT DMDUP_VERTICAL = 2;    // bound at the side of what one reads
constexpr SHORT DMDUP_HORIZONTAL = 3;  // and at its head
constexpr SHORT DMPAPER_LETTER = 1;
constexpr SHORT DMPAPER_LEGAL = 5;
constexpr SHORT DMPAPER_STATEMENT = 6;
constexpr SHORT DMPAPER_EXECUTIVE = 7;
constexpr SHORT DMPAPER_A4 = 9;
constexpr SHORT DMPAPER_A5 = 11;
constexpr SHORT DMPAPER_B5 = 13;
constexpr SHORT DMPAPER_ENV_9 = 19;
constexpr SHORT DMPAPER_ENV_10 = 20;
constexpr SHORT DMPAPER_ENV_DL = 27;
constexpr SHORT DMPAPER_ENV_C5 = 28;
constexpr SHORT DMPAPER_ENV_C6 = 31;
constexpr SHORT DMPAPER_ENV_B5 = 34;
constexpr SHORT DMPAPER_ENV_MONARCH = 37;
constexpr SHORT DMPAPER_ENV_PERSONAL = 38;
constexpr SHORT DMPAPER_USER = 256;  // of the width and length given
