#pragma once
#include <winddi.h>

#include <array>
#include <cstdint>
#include <optional>

namespace kiv {

/// 32 x 32 dots that repeat over an area, the leftmost one in a byte's highest bit: 1 is white, 0 is ink.
using DotPattern = std::array<std::array<uint8_t, 4>, 32>;

/// What the driver makes of a brush for pages of one ink.
struct RealizedBrush {
  enum Kind : BYTE { kSolid = 0, kHatch = 2, kPattern = 3 };
  static constexpr WORD kHatchCode = 512, kPatternCode = 256;

  DotPattern dots;
  DotPattern deviceDots;  // in the size that the printer's resolution needs
  Kind kind;
  WORD code;  // a solid one's grey; kHatchCode and the hatch; kPatternCode
};

/// From 0 to 255, as light as the colour looks in print. A colour's low byte is red.
int getGrey(ULONG colour);

/// For DrvRealizeBrush where the pages are made. A hatch whose highest bit is set is a colour to be mixed of dots.
/// Nothing when it is none of the six, and there is no pattern either.
std::optional<RealizedBrush> makeBrush(int resolution, const SURFOBJ* pattern, XLATEOBJ* colours,
                                       ULONG hatch);

/// DrvDitherColor and DrvGetGlyphMode.
PFN_DrvDitherColor DrvDitherColor;
PFN_DrvGetGlyphMode DrvGetGlyphMode;

}  // namespace kiv
