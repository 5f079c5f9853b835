/*
 * Copies pixels between pictures, within what the area, both pictures and the clip have in common.
 * Where the formats match and nothing is mixed, whole rows of bytes are moved; otherwise each row
 * is read as colours, mixed if need be, and stored. When source and target overlap in a way that
 * the order of rows cannot solve, the source goes through a picture of its own first.
 */
#include <algorithm>
#include <cstring>
#include <functional>

#include "platform/gui/raster/Draw.h"
#include "platform/gui/raster/Mixer.h"
#include "platform/gui/raster/Rows.h"

namespace platform::raster {

/// Whether pixels mean the same in both and begin with a byte.
static bool areAlike(const Pixels& one, const Pixels& other) {
  return one.format == other.format && bitsOf(one.format) >= 8 &&
         std::equal(one.colours.begin(), one.colours.end(), other.colours.begin(), other.colours.end());
}

/// The rows in the order in which none is written before it is read.
static void move(const Pixels& to, const Rect& area, const Pixels& from, Point corner) {
  const size_t bytes = bitsOf(to.format) / 8;
  std::byte* target = to.row(area.top) + area.left * bytes;
  const std::byte* source = from.row(corner.y) + corner.x * bytes;
  ptrdiff_t step = to.pitch, sourceStep = from.pitch;
  // If the target lies further along in the direction of the rows, the last row goes first.
  // memmove takes care of overlap within a row.
  if (std::less<>()(source, target) == (step > 0)) {
    target += step * (area.height() - 1);
    source += sourceStep * (area.height() - 1);
    step = -step;
    sourceStep = -sourceStep;
  }
  for (int left = area.height(); left > 0; left--, target += step, source += sourceStep) {
    std::memmove(target, source, area.width() * bytes);
  }
}

void copy(const Canvas& to, const Rect& area, const Pixels& from, Point corner, Operation operation,
          const Brush& brush) {
  // Added to a target's point it gives the source's: area corner 10,10 and source corner 2,3 make
  // -8,-7.
  const Point way = corner - area.corner();
  const Rect visible = area & to.pixels.area() & (from.area() + (Point{} - way)) & to.clip.bounds();
  if (visible.isEmpty()) return;

  const bool moves = operation == Operation::kSource && areAlike(to.pixels, from);
  // Several runs or different pitches could overwrite rows that are still to be read.
  const bool inOrder = moves && to.clip.isRectangle() && to.pixels.pitch == from.pitch;
  if (!inOrder && overlap(to.pixels, visible, from, visible + way)) {
    const Rect part = visible + way;
    Picture before({part.width(), part.height()}, from.format, {from.colours.begin(), from.colours.end()});
    // The new picture shares no memory with the source, so this call cannot come back here.
    copy({before.pixels(), Region(before.pixels().area())}, before.pixels().area(), from, part.corner());
    return copy(to, visible, before.pixels(), {}, operation, brush);
  }

  const Mixer mixer(operation, brush);
  Rows rows(to.pixels), sources(from);
  to.clip.within(visible, [&](const Rect& run) {
    if (moves) return move(to.pixels, run, from, run.corner() + way);
    for (Point at = run.corner(); at.y < run.bottom; at.y++) {
      const Colour* source = sources.read(at + way, run.width());
      if (operation != Operation::kSource) {
        Colour* row = rows.edit(at, run.width());
        mixer.mix(at, run.width(), row, source);
        source = row;
      }
      rows.store(at, run.width(), source);
    }
  });
}

}  // namespace platform::raster
