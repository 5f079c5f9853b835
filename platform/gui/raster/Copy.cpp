#include <algorithm>
#include <cstring>
#include <functional>

#include "platform/gui/raster/Filler.h"

namespace platform::raster {

void Filler::operator()(const Rect& area) {
  to_.clip.within(area & to_.pixels.area(), [this](const Rect& run) {
    for (Point at = run.corner(); at.y < run.bottom; at.y++) {
      Colour* row = rows_.edit(at, run.width());
      if (paints_) {
        std::fill_n(row, run.width(), brush_.at(at));
      } else {
        mixer_.mix(at, run.width(), row, nullptr);
      }
      rows_.store(at, run.width(), row);
    }
  });
}

void fill(const Canvas& to, const Rect& area, const Brush& brush, Operation operation) {
  Filler(to, brush, operation)(area);
}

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
  const Point way = corner - area.corner();
  const Rect visible = area & to.pixels.area() & (from.area() + (Point{} - way)) & to.clip.bounds();
  if (visible.isEmpty()) return;

  const bool moves = operation == Operation::kSource && areAlike(to.pixels, from);
  const bool inOrder = moves && to.clip.isRectangle() && to.pixels.pitch == from.pitch;
  if (!inOrder && overlap(to.pixels, visible, from, visible + way)) {
    const Rect part = visible + way;
    Picture before({part.width(), part.height()}, from.format, {from.colours.begin(), from.colours.end()});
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

void stamp(const Canvas& to, Point corner, const Mask& mask, const Brush& brush, Operation operation) {
  // A mask is a picture whose pixels choose between what stands there and what the operation makes of it. So the
  // operation's answers without a source become those with one.
  const int table = static_cast<int>(operation);
  const auto masked =
      static_cast<Operation>((table & 0x33) << 2 | (static_cast<int>(Operation::kNothing) & 0x33));
  static constexpr Colour kChoices[] = {0, ~Colour{0}};
  const Pixels choice = {.top = reinterpret_cast<std::byte*>(const_cast<uint8_t*>(mask.bits)),
                         .pitch = mask.pitch,
                         .size = mask.size,
                         .format = Format::k1,
                         .colours = kChoices};
  copy(to, choice.area() + corner, choice, {}, masked, brush);
}

}  // namespace platform::raster
