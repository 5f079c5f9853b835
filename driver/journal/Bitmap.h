#pragma once
#include <winddi.h>

#include <string>
#include <vector>

namespace kiv::journal {

/// A bitmap as it stands in a journal: rows of whole 32 bits. One of 24 bits a pixel has blue first.
struct Bitmap {
  /// Copies a part of a surface, in the colours of the printer, and in the surface's order of rows. What lies beyond its right
  /// and lower edge is white.
  static Bitmap copy(const SURFOBJ& from, XLATEOBJ* colours, const RECT& part);

  LONG width;
  LONG height;  // below 0 when the first row is the upper one
  WORD bitCount;
  std::vector<DWORD> colours;  // red in the third byte
  std::string bits;

  size_t rowSize() const { return (static_cast<size_t>(width) * bitCount + 31) / 32 * 4; }
  /// How many pixels have room in a row.
  LONG filledWidth() const { return static_cast<LONG>(rowSize() * 8 / bitCount); }
  /// With its colours; 24 bits have one of no meaning.
  std::string header(LONG width) const;
  /// What a page has that it is drawn on, as bits.
  DWORD content() const;
};

}  // namespace kiv::journal
