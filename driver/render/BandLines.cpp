/*
 * Reads one engine line from a band. Landscape columns and one-bit rows are gathered dot by dot
 * into line_; a 24-bit portrait row is handed out straight from the band, unless it has to be
 * turned round. Either way a white line comes back empty.
 */
#include "driver/render/BandLines.h"

#include <cstring>

namespace kiv {
namespace {

constexpr size_t kDot = 3;

bool isWhite(std::span<const unsigned char> line) {
  // Compares the line with itself moved by one byte: when the first is FF and all neighbours are
  // equal, the whole line is FF.
  return line[0] == 0xFF && std::memcmp(line.data(), line.data() + 1, line.size() - 1) == 0;
}

const unsigned char* rowOf(const SURFOBJ& band, LONG y) {
  return static_cast<const unsigned char*>(band.pvScan0) + ptrdiff_t{band.lDelta} * y;
}

}  // namespace

std::span<const unsigned char> BandLines::read(const SURFOBJ& band, int index, int count) {
  if (page_.isLandscape) {
    // From the right, index 0 is the band's last column.
    gather(band, {page_.isFromRight ? count - 1 - index : index, page_.height - 1}, {0, -1});
  } else if (page_.bitCount == 1) {
    gather(band, {page_.isMirrored ? page_.width - 1 : 0, index}, {page_.isMirrored ? -1 : 1, 0});
  } else {
    return readRow(rowOf(band, index));
  }
  return isWhite(line_) ? std::span<const unsigned char>() : line_;
}

std::span<const unsigned char> BandLines::readRow(const unsigned char* row) {
  const std::span<const unsigned char> all(row, line_.size());
  if (isWhite(all)) return {};
  if (!page_.isMirrored) return all;
  // The dots change places, but the three bytes of each keep their order.
  for (auto to = line_.end(); to != line_.begin(); row += kDot) {
    to -= kDot;
    std::copy_n(row, kDot, to);
  }
  return line_;
}

void BandLines::gather(const SURFOBJ& band, POINT at, POINT step) {
  const unsigned char* row = rowOf(band, at.y);
  for (auto to = line_.begin(); to != line_.end(); at.x += step.x, row += ptrdiff_t{band.lDelta} * step.y) {
    if (page_.bitCount == 1) {
      // The leftmost dot is the highest bit: x = 10 is mask 20 in byte 1. A set bit is white.
      to = std::fill_n(to, kDot, row[at.x / 8] & (0x80 >> at.x % 8) ? 0xFF : 0);
    } else {
      for (const unsigned char *colour = row + kDot * static_cast<size_t>(at.x), *end = colour + kDot;
           colour != end;)
        *to++ = *colour++;
    }
  }
}

}  // namespace kiv
