#pragma once
// Fonts and texts. Those without a W are in code page 1252.

#include "../windef.h"

constexpr int TRANSPARENT = 1;
constexpr int OPAQUE = 2;
/// All three answer what was set before.
PLATFORM_API COLORREF WINAPI SetTextColor(HDC context, COLORREF colour);
PLATFORM_API COLORREF WINAPI SetBkColor(HDC context, COLORREF colour);
PLATFORM_API int WINAPI SetBkMode(HDC context, int mode);

constexpr int LF_FACESIZE = 32;
constexpr int LF_FULLFACESIZE = 64;
template <class Character>
struct LogFont {
  LONG lfHeight;  // above 0 ascent and descent, below 0 without the room for accents, 0 what is usual
  LONG lfWidth;
  LONG lfEscapement;
  LONG lfOrientation;
  LONG lfWeight;
  BYTE lfItalic;
  BYTE lfUnderline;
  BYTE lfStrikeOut;
  BYTE lfCharSet;
  BYTE lfOutPrecision;
  BYTE lfClipPrecision;
  BYTE lfQuality;
  BYTE lfPitchAndFamily;
  Character lfFaceName[LF_FACESIZE];
};
using LOGFONTA = LogFont<CHAR>;
using LOGFONTW = LogFont<WCHAR>;

constexpr int FW_DONTCARE = 0;
constexpr int FW_NORMAL = 400;
constexpr int FW_BOLD = 700;
constexpr BYTE ANSI_CHARSET = 0;
constexpr BYTE DEFAULT_CHARSET = 1;
constexpr BYTE SYMBOL_CHARSET = 2;
constexpr BYTE OUT_DEFAULT_PRECIS = 0;
constexpr BYTE CLIP_DEFAULT_PRECIS = 0;
constexpr BYTE DEFAULT_QUALITY = 0;
constexpr BYTE DEFAULT_PITCH = 0;
constexpr BYTE FIXED_PITCH = 1;
constexpr BYTE VARIABLE_PITCH = 2;
constexpr BYTE FF_DONTCARE = 0;
constexpr BYTE FF_ROMAN = 0x10;
constexpr BYTE FF_SWISS = 0x20;
constexpr BYTE FF_MODERN = 0x30;
/// Faces that the computer does not have become its usual one.
PLATFORM_API HFONT WINAPI CreateFontIndirectA(const LOGFONTA* description);
PLATFORM_API HFONT WINAPI CreateFontIndirectW(const LOGFONTW* description);

constexpr BYTE TMPF_FIXED_PITCH = 1;  // set when it is *not* fixed
constexpr BYTE TMPF_VECTOR = 2;
constexpr BYTE TMPF_TRUETYPE = 4;
template <class Character>
struct TextMetric {
  LONG tmHeight;  // ascent and descent
  LONG tmAscent;
  LONG tmDescent;
  LONG tmInternalLeading;
  LONG tmExternalLeading;
  LONG tmAveCharWidth;
  LONG tmMaxCharWidth;
  LONG tmWeight;
  LONG tmOverhang;
  LONG tmDigitizedAspectX;
  LONG tmDigitizedAspectY;
  Character tmFirstChar;
  Character tmLastChar;
  Character tmDefaultChar;
  Character tmBreakChar;
  BYTE tmItalic;
  BYTE tmUnderlined;
  BYTE tmStruckOut;
  BYTE tmPitchAndFamily;
  BYTE tmCharSet;
};
using TEXTMETRICA = TextMetric<BYTE>;
using TEXTMETRICW = TextMetric<WCHAR>;
PLATFORM_API BOOL WINAPI GetTextMetricsA(HDC context, TEXTMETRICA* metrics);
PLATFORM_API BOOL WINAPI GetTextMetricsW(HDC context, TEXTMETRICW* metrics);

PLATFORM_API BOOL WINAPI GetTextExtentPoint32A(HDC context, LPCSTR text, int length, LPSIZE size);
PLATFORM_API BOOL WINAPI GetTextExtentPoint32W(HDC context, LPCWSTR text, int length, LPSIZE size);

constexpr UINT TA_LEFT = 0;
constexpr UINT TA_RIGHT = 2;
constexpr UINT TA_CENTER = 6;
constexpr UINT TA_TOP = 0;
constexpr UINT TA_BOTTOM = 8;
constexpr UINT TA_BASELINE = 24;
/// Which point of a text the calls below place: at first its upper left corner. Answers what was set before.
PLATFORM_API UINT WINAPI SetTextAlign(HDC context, UINT alignment);

PLATFORM_API BOOL WINAPI TextOutA(HDC context, int x, int y, LPCSTR text, int length);
PLATFORM_API BOOL WINAPI TextOutW(HDC context, int x, int y, LPCWSTR text, int length);
constexpr UINT ETO_OPAQUE = 2;   // the rectangle gets the background colour first
constexpr UINT ETO_CLIPPED = 4;  // nothing shows outside it
/// `advances`: how far each character's place lies from the next one's; null for the font's own widths.
PLATFORM_API BOOL WINAPI ExtTextOutW(HDC context, int x, int y, UINT options, const RECT* area, LPCWSTR text,
                                     UINT length, const INT* advances);

struct ENUMLOGFONTW {
  LOGFONTW elfLogFont;
  WCHAR elfFullName[LF_FULLFACESIZE];
  WCHAR elfStyle[LF_FACESIZE];
};
constexpr DWORD RASTER_FONTTYPE = 1;
constexpr DWORD DEVICE_FONTTYPE = 2;
constexpr DWORD TRUETYPE_FONTTYPE = 4;
/// The description is the first part of an ENUMLOGFONTW. 0 ends the enumeration.
using FONTENUMPROCW = int(CALLBACK*)(const LOGFONTW* description, const TEXTMETRICW* metrics, DWORD type,
                                     LPARAM parameter);
/// Each family once; with a name each style of that one. Answers what the last call answered, 1 without any.
PLATFORM_API int WINAPI EnumFontFamiliesW(HDC context, LPCWSTR family, FONTENUMPROCW call, LPARAM parameter);
