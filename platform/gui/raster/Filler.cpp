#include "platform/gui/raster/Filler.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace platform::raster {

void Filler::fillRow(Point at, int count) {
  if (paints_ && to_.pixels.format == Format::k32) {
    // Letters are runs of one or two pixels: anything more than this loop would cost more than the pixels.
    Colour* pixel = reinterpret_cast<Colour*>(to_.pixels.row(at.y)) + at.x;
    const Colour colour = brush_.at(at);
    for (; count > 0; count--) *pixel++ = colour;
    return;
  }
  Colour* row = rows_.edit(at, count);
  if (paints_) {
    std::fill_n(row, count, brush_.at(at));
  } else {
    mixer_.mix(at, count, row, nullptr);
  }
  rows_.store(at, count, row);
}

void Filler::fill(const Rect& area) {
  const Pixels& pixels = to_.pixels;
  const int bits = bitsOf(pixels.format);
  to_.clip.within(area & pixels.area(), [&](const Rect& run) {
    const int width = run.width();
    fillRow(run.corner(), width);
    for (int y = run.top + 1; y < run.bottom; y++) {
      if (paints_ && bits >= 8) {
        // Like the first one, which costs more to make where pixels are not 32 bits wide.
        const ptrdiff_t left = ptrdiff_t{run.left} * bits / 8;
        std::memcpy(pixels.row(y) + left, pixels.row(run.top) + left, static_cast<size_t>(width) * bits / 8);
      } else {
        fillRow({run.left, y}, width);
      }
    }
  });
}

/// Calls use(begin, end) for each run of set bits between two places of a row.
template <class Use>
static void eachRun(const uint8_t* row, int begin, int end, Use use) {
  constexpr uint64_t kAll = ~uint64_t{0};
  for (int first = begin / 8 * 8; first < end; first += 64) {
    // The bits from `first` on, the leftmost in the highest, without those beside the two places.
    uint64_t bits = 0;
    for (int i = 0; i < 8 && first + 8 * i < end; i++) bits |= uint64_t{row[first / 8 + i]} << (56 - 8 * i);
    if (first < begin) bits &= kAll >> (begin - first);
    if (end - first < 64) bits &= ~(kAll >> (end - first));
    while (bits != 0) {
      const int left = std::countl_zero(bits), right = left + std::countl_one(bits << left);
      use(first + left, first + right);
      bits = right < 64 ? bits & kAll >> right : 0;
    }
  }
}

void Filler::stamp(Point corner, const Mask& mask) {
  const Rect area = Rect{0, 0, mask.size.width, mask.size.height} + corner;
  to_.clip.within(area & to_.pixels.area(), [&](const Rect& run) {
    for (int y = run.top; y < run.bottom; y++) {
      eachRun(mask.bits + ptrdiff_t{y - corner.y} * mask.pitch, run.left - corner.x, run.right - corner.x,
              [&](int begin, int end) {
                fillRow({corner.x + begin, y}, end - begin);
              });
    }
  });
}

void fill(const Canvas& to, const Rect& area, const Brush& brush, Operation operation) {
  Filler(to, brush, operation).fill(area);
}

void stamp(const Canvas& to, Point corner, const Mask& mask, const Brush& brush, Operation operation) {
  Filler(to, brush, operation).stamp(corner, mask);
}

}  // namespace platform::raster
