#pragma once
// Numbers by which programs and drivers choose, and what the raster core calls these things.

#include <algorithm>

#include "platform/gui/raster/Draw.h"
#include "platform/gui/raster/Path.h"
#include "platform/include/wingdi.h"

namespace platform::gdi {

/// Raster operations have their table of truth in bits 16 to 23.
constexpr raster::Operation operationOf(DWORD ternary) {
  return static_cast<raster::Operation>(ternary >> 16 & 0xFF);
}

/// R2_ counts the four combinations of brush and destination, beginning with 1. A ternary operation has them twice.
constexpr raster::Operation binaryOperation(int binary) {
  const int table = binary - 1;
  const int spread = (table & 3) | (table & 0xC) << 2;
  return static_cast<raster::Operation>(spread | spread << 2);
}
constexpr int binaryCode(raster::Operation operation) {
  const int table = static_cast<int>(operation);
  return 1 + ((table & 3) | (table >> 2 & 0xC));
}
static_assert(binaryOperation(R2_COPYPEN) == raster::Operation::kBrush);
static_assert(binaryCode(raster::Operation::kXorBrush) == R2_XORPEN);

constexpr raster::Shrinking shrinkingOf(int stretchMode) {
  constexpr raster::Shrinking kShrinking[] = {raster::Shrinking::kKeepBlack, raster::Shrinking::kKeepWhite,
                                              raster::Shrinking::kDrop, raster::Shrinking::kMix};
  return kShrinking[stretchMode - BLACKONWHITE];
}
constexpr int stretchModeOf(raster::Shrinking shrinking) {
  int mode = BLACKONWHITE;
  while (shrinkingOf(mode) != shrinking) ++mode;
  return mode;
}

/// Ends and corners of lines: 0 is round, 2 flat or mitred. The raster core counts the other way.
template <class Form>
constexpr Form lineForm(DWORD code) {
  return static_cast<Form>(2 - std::min<DWORD>(code, 2));
}
template <class Form>
constexpr DWORD lineCode(Form form) {
  return 2 - static_cast<DWORD>(form);
}

}  // namespace platform::gdi
