#include "driver/journal/Bitmap.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "driver/journal/Journal.h"

namespace kiv::journal {
namespace {

constexpr char kWhite = '\xFF';

/// From the lowest byte red to the highest one.
DWORD turn(ULONG colour) {
  return (colour & 0xFF) << 16 | (colour & 0xFF00) | (colour >> 16 & 0xFF);
}

/// In a journal, of a surface's format.
WORD bitCountOf(ULONG format) {
  constexpr WORD kBitCounts[] = {0, 1, 4, 8, 24, 24, 24};
  return kBitCounts[format];
}

/// Pixels of less than a byte: the first one comes first in `to`, wherever it stood in its byte.
void copyBits(const BYTE* row, size_t firstBit, size_t bitCount, char* to) {
  const size_t shift = firstBit % 8, last = (firstBit + bitCount - 1) / 8;
  size_t at = firstBit / 8;
  for (size_t i = 0; i < (bitCount + 7) / 8; ++i, ++at) {
    const int next = at < last ? row[at + 1] : 0xFF;
    to[i] = static_cast<char>((row[at] << 8 | next) >> (8 - shift));
  }
}

/// Pixels of 16 and more bits become 24.
template <size_t kSize>
void copyPixels(const BYTE* from, size_t count, XLATEOBJ* colours, char* to) {
  ULONG last = 0, translated = 0;
  for (size_t i = 0; i < count; ++i, from += kSize, to += 3) {
    ULONG pixel = 0;
    std::memcpy(&pixel, from, kSize);
    // Neighbours are often alike, and the question costs more than the copy.
    if (pixel != last || i == 0) translated = turn(colours ? XLATEOBJ_iXlate(colours, pixel) : pixel);
    last = pixel;
    std::memcpy(to, &translated, 3);
  }
}

std::vector<DWORD> colourTable(XLATEOBJ* colours, WORD bitCount) {
  std::vector<DWORD> table(size_t{1} << bitCount);
  const size_t known = colours ? std::min<size_t>(colours->cEntries, table.size()) : 0;
  for (ULONG i = 0; i < known; ++i) table[i] = turn(XLATEOBJ_iXlate(colours, i));
  return table;
}

}  // namespace

Bitmap::Bitmap(const SURFOBJ& from, XLATEOBJ* colours, const RECT& part)
    : from_(from), translation_(colours), part_(part), bitCount_(bitCountOf(from.iBitmapFormat)) {
  if (bitCount_ <= 8) colours_ = colourTable(colours, bitCount_);
}

const std::string& Bitmap::row(size_t place) {
  const auto count = static_cast<LONG>(place);
  const LONG y = from_.fjBitmap & BMF_TOPDOWN ? part_.top + count : part_.bottom - 1 - count;
  const LONG right = std::min(part_.right, from_.sizlBitmap.cx);
  row_.assign(rowSize(), kWhite);
  if (y < 0 || y >= from_.sizlBitmap.cy || part_.left < 0 || part_.left >= right) return row_;

  const BYTE* row = static_cast<const BYTE*>(from_.pvScan0) + ptrdiff_t{y} * from_.lDelta;
  const auto first = static_cast<size_t>(part_.left), pixels = static_cast<size_t>(right - part_.left);
  switch (from_.iBitmapFormat) {
    case BMF_16BPP:
      copyPixels<2>(row + 2 * first, pixels, translation_, row_.data());
      break;
    case BMF_24BPP:
      copyPixels<3>(row + 3 * first, pixels, translation_, row_.data());
      break;
    case BMF_32BPP:
      copyPixels<4>(row + 4 * first, pixels, translation_, row_.data());
      break;
    default:
      copyBits(row, first * bitCount_, pixels * bitCount_, row_.data());
  }
  return row_;
}

std::string Bitmap::allRows() {
  std::string rows;
  rows.reserve(size());
  for (size_t i = 0; i < rowCount(); ++i) rows += row(i);
  return rows;
}

std::string Bitmap::header(LONG width) const {
  const auto height = static_cast<LONG>(rowCount());
  BITMAPINFOHEADER header{};
  header.biSize = sizeof header;
  header.biWidth = width;
  header.biHeight = from_.fjBitmap & BMF_TOPDOWN ? -height : height;
  header.biPlanes = 1;
  header.biBitCount = bitCount_;
  header.biClrUsed = static_cast<DWORD>(colours_.size());
  std::string bytes(reinterpret_cast<const char*>(&header), sizeof header);
  bytes.append(reinterpret_cast<const char*>(colours_.data()), colours_.size() * sizeof colours_[0]);
  return colours_.empty() ? bytes + std::string(sizeof(DWORD), '\0') : bytes;
}

DWORD Bitmap::content() const {
  if (colours_.empty()) return kGreyOrColour | kColour | kPhoto;
  DWORD content = colours_.size() == 256 ? DWORD{kColourTable} : 0;
  for (DWORD colour : colours_) content |= contentOf(colour);
  return content;
}

}  // namespace kiv::journal
