/*
 * Finds how many lines of a page fit into memory and where each band lies. find halves the range
 * between one line and all the memory, lets canCreate try the bitmaps on the way, and has divide
 * turn the best amount into bands.
 */
#include "driver/render/Bands.h"

#include <algorithm>

namespace kiv {
namespace {

std::optional<Bands> divide(const PageArea& page, int64_t memory) {
  // A landscape band's rows are rounded up, so a few columns are kept back.
  const int64_t perRow = memory / page.height;
  const int64_t room = !page.isLandscape    ? memory / page.rowSize(page.width)
                       : page.bitCount == 1 ? perRow * 8 - 32
                                            : (perRow - 12) / 3;
  if (room < 1) return {};
  // Rounded up twice, so that the bands are nearly equal: with room for 559 of 6260 lines there
  // are 12 bands of 522, the last with 518.
  const int64_t all = page.lineCount(), count = (all + room - 1) / room;
  return Bands{static_cast<int>((all + count - 1) / count), static_cast<int>(count)};
}

}  // namespace

std::optional<Bands> Bands::find(const PageArea& page, int64_t memory,
                                 const std::function<bool(SIZE)>& canCreate) {
  const int64_t line = page.rowSize(page.lineLength());
  if (memory < line) return {};
  int64_t low = line, high = memory, best = line;
  for (int64_t tried = (memory - line) / 2;;) {
    const std::optional<Bands> bands = divide(page, tried);
    const bool isCreated = bands && canCreate(bands->bitmapSize(page));
    const bool isClose = high - low < line;
    if (isCreated) {
      best = std::max(best, tried);
      if (isClose || bands->count == 1) break;
      low = tried;
      tried += (high - tried) / 2;
    } else {
      // The first try can lie below one line, which `best` already stands for; then nothing
      // smaller is worth a try.
      if (isClose || best > tried) break;
      high = tried;
      tried -= (tried - low) / 2;
    }
  }
  return divide(page, best);
}

POINT Bands::origin(const PageArea& page, int band) const {
  if (!page.isLandscape) return {0, band * lines};
  // Of 1000 columns in bands of 334 the first band begins at 666 and the next at 332. The last
  // would begin at -2, so it is held at 0 and is narrower.
  return {page.isFromRight ? std::max(0, page.width - (band + 1) * lines) : band * lines, 0};
}

}  // namespace kiv
