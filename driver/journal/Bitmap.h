#pragma once
#include <winddi.h>

#include <string>
#include <vector>

namespace kiv::journal {

/// A part of a surface as it stands in a journal: in the colours of the printer and the surface's order of rows, each
/// of whole 32 bits. What lies beyond the surface's right and lower edge is white, and so is what fills up a row. The
/// surface must stay as long as the bitmap.
///
/// Photos are large and fresh memory is dear, so rows are made one at a time, each time they are asked for.
class Bitmap {
public:
  Bitmap(const SURFOBJ& from, XLATEOBJ* colours, const RECT& part);

  LONG width() const { return part_.right - part_.left; }
  size_t rowCount() const { return static_cast<size_t>(part_.bottom - part_.top); }
  /// 24 when the surface has more than 8: blue first.
  WORD bitCount() const { return bitCount_; }

  size_t rowSize() const { return (static_cast<size_t>(width()) * bitCount_ + 31) / 32 * 4; }
  size_t size() const { return rowCount() * rowSize(); }
  /// How many pixels have room in a row.
  LONG filledWidth() const { return static_cast<LONG>(rowSize() * 8 / bitCount_); }

  /// In the journal's order; valid until the next one.
  const std::string& row(size_t place);
  std::string allRows();
  /// With its colours; 24 bits have one of no meaning.
  std::string header(LONG width) const;
  /// What a page has that it is drawn on, as bits.
  DWORD content() const;

private:
  const SURFOBJ& from_;
  XLATEOBJ* const translation_;
  const RECT part_;
  const WORD bitCount_;
  std::vector<DWORD> colours_;  // red in the third byte
  std::string row_;
};

}  // namespace kiv::journal
