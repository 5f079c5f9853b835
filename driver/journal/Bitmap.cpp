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

/// Of a surface's format.
WORD bitCountOf(ULONG format) {
  constexpr WORD kBitCounts[] = {0, 1, 4, 8, 16, 24, 32};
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

/// Of 16 and more bits.
class Pixels {
public:
  Pixels(WORD bitCount, XLATEOBJ* colours) : size_(bitCount / 8u), colours_(colours) {}

  void copy(const BYTE* from, size_t count, char* to) {
    for (; count; --count, from += size_, to += 3) {
      ULONG pixel = 0;
      std::memcpy(&pixel, from, size_);
      // Neighbours are often alike, and the question costs more than the copy.
      if (pixel != last_ || !isAsked_) ask(pixel);
      std::memcpy(to, &translated_, 3);
    }
  }

private:
  void ask(ULONG pixel) {
    last_ = pixel;
    isAsked_ = true;
    translated_ = turn(colours_ ? XLATEOBJ_iXlate(colours_, pixel) : pixel);
  }

  const size_t size_;
  XLATEOBJ* const colours_;
  ULONG last_ = 0, translated_ = 0;
  bool isAsked_ = false;
};

std::vector<DWORD> colourTable(XLATEOBJ* colours, WORD bitCount) {
  std::vector<DWORD> table(size_t{1} << bitCount);
  const size_t known = colours ? std::min<size_t>(colours->cEntries, table.size()) : 0;
  for (ULONG i = 0; i < known; ++i) table[i] = turn(XLATEOBJ_iXlate(colours, i));
  return table;
}

}  // namespace

Bitmap Bitmap::copy(const SURFOBJ& from, XLATEOBJ* colours, const RECT& part) {
  const WORD bitCount = bitCountOf(from.iBitmapFormat);
  const bool isTopDown = from.fjBitmap & BMF_TOPDOWN;
  const LONG height = part.bottom - part.top;
  Bitmap bitmap{part.right - part.left, isTopDown ? -height : height, std::min<WORD>(bitCount, 24), {}, {}};
  if (bitCount <= 8) bitmap.colours = colourTable(colours, bitCount);
  const size_t rowSize = bitmap.rowSize();
  bitmap.bits.assign(rowSize * static_cast<size_t>(height), kWhite);

  const LONG right = std::min(part.right, from.sizlBitmap.cx),
             bottom = std::min(part.bottom, from.sizlBitmap.cy);
  if (part.left < 0 || part.top < 0 || part.left >= right) return bitmap;
  const auto first = static_cast<size_t>(part.left), count = static_cast<size_t>(right - part.left);
  Pixels pixels(bitCount, colours);
  for (LONG y = part.top; y < bottom; ++y) {
    const BYTE* row = static_cast<const BYTE*>(from.pvScan0) + ptrdiff_t{y} * from.lDelta;
    const auto place = static_cast<size_t>(isTopDown ? y - part.top : part.bottom - 1 - y);
    char* to = &bitmap.bits[place * rowSize];
    if (bitCount > 8)
      pixels.copy(row + first * bitCount / 8, count, to);
    else
      copyBits(row, first * bitCount, count * bitCount, to);
  }
  return bitmap;
}

std::string Bitmap::header(LONG width) const {
  BITMAPINFOHEADER header{};
  header.biSize = sizeof header;
  header.biWidth = width;
  header.biHeight = height;
  header.biPlanes = 1;
  header.biBitCount = bitCount;
  header.biClrUsed = static_cast<DWORD>(colours.size());
  std::string bytes(reinterpret_cast<const char*>(&header), sizeof header);
  bytes.append(reinterpret_cast<const char*>(colours.data()), colours.size() * sizeof colours[0]);
  return colours.empty() ? bytes + std::string(sizeof(DWORD), '\0') : bytes;
}

DWORD Bitmap::content() const {
  if (colours.empty()) return kGreyOrColour | kColour | kPhoto;
  DWORD content = colours.size() == 256 ? DWORD{kColourTable} : 0;
  for (DWORD colour : colours) content |= contentOf(colour);
  return content;
}

}  // namespace kiv::journal
