#pragma once
#include <winddi.h>

#include <string_view>

namespace kiv::journal {

/// What the driver makes of a brush that has more than one colour, as long as the brush lives: all that its record
/// needs.
struct Brush {
  enum Kind : DWORD { kSolid = 0, kHatched = 2, kPattern = 3 };

  /// DrvRealizeBrush. `key` tells it from all others.
  static BOOL RealizeQEMFBrush(BRUSHOBJ* brush, const SURFOBJ* pattern, XLATEOBJ* colours, ULONG hatch,
                               DWORD key);
  /// Null when there is nothing to draw with.
  static const Brush* of(BRUSHOBJ* brush) { return static_cast<const Brush*>(BRUSHOBJ_pvGetRbrush(brush)); }

  /// Of a pattern, with its header. It lies behind the record.
  std::string_view bitmap() const {
    return {reinterpret_cast<const char*>(this + 1), size_t{headerSize} + bitsSize};
  }

  Kind kind;
  COLORREF colour;
  DWORD key = 0;
  COLORREF background = 0;
  DWORD hatch = 0;
  DWORD content = 0;  // what a page has that it is used on
  DWORD headerSize = 0, bitsSize = 0;
};

}  // namespace kiv::journal
