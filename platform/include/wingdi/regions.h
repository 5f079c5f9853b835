#pragma once
// Regions: sets of pixels, by which drawing and windows are cut out.

#include "../windef.h"

/// What calls answer about a region.
constexpr int ERROR = 0;
constexpr int NULLREGION = 1;
constexpr int SIMPLEREGION = 2;  // one rectangle
constexpr int COMPLEXREGION = 3;

PLATFORM_API HRGN WINAPI CreateRectRgn(int left, int top, int right, int bottom);

struct XFORM {
  float eM11;
  float eM12;
  float eM21;
  float eM22;
  float eDx;
  float eDy;
};
constexpr DWORD RDH_RECTANGLES = 1;
struct RGNDATAHEADER {
  DWORD dwSize;  // of this header
  DWORD iType;
  DWORD nCount;
  DWORD nRgnSize;
  RECT rcBound;
};
struct RGNDATA {
  RGNDATAHEADER rdh;
  char Buffer[1];  // the rectangles, in any order; they may overlap
};
/// Transformations are not built: it must be null.
PLATFORM_API HRGN WINAPI ExtCreateRegion(const XFORM* transformation, DWORD size, const RGNDATA* data);

constexpr int RGN_AND = 1;
constexpr int RGN_OR = 2;
constexpr int RGN_XOR = 3;
constexpr int RGN_DIFF = 4;
constexpr int RGN_COPY = 5;
/// `result` must be a region already, and may be one of the others.
PLATFORM_API int WINAPI CombineRgn(HRGN result, HRGN first, HRGN second, int how);
PLATFORM_API int WINAPI OffsetRgn(HRGN region, int x, int y);
PLATFORM_API int WINAPI GetRgnBox(HRGN region, LPRECT box);
PLATFORM_API BOOL WINAPI PtInRegion(HRGN region, int x, int y);
