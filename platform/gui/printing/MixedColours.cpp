/*
 * Turns colours into black and white dots before the base class draws them. A table of 8 by 8
 * thresholds decides for each place whether a brightness becomes white. Brushes get a pattern made
 * with it; pictures are first drawn in full colour and then mixed dot by dot. Both count places
 * from the fill's origin, so that areas with the same origin fit together.
 */
#include "platform/gui/printing/MixedColours.h"

#include <array>

namespace platform::printing {
namespace {

constexpr int kPeriod = 8;

/// From which brightness on a dot is white: each value once, and neighbours far apart.
constexpr auto kThresholds = [] {
  std::array<int, kPeriod * kPeriod> thresholds{};
  for (int y = 0; y < kPeriod; ++y)
    for (int x = 0; x < kPeriod; ++x) {
      int rank = 0;
      // The lowest bits of x and y come to weigh most: (0, 0) has rank 0 and threshold 1, (1, 0)
      // has rank 32 and threshold 129. The highest threshold is 253, so black stays black and
      // white stays white.
      for (int bit = 0; bit < 3; ++bit) rank = rank << 2 | ((x ^ y) >> bit & 1) << 1 | (y >> bit & 1);
      thresholds[y * kPeriod + x] = (2 * rank + 1) * 255 / (2 * kPeriod * kPeriod);
    }
  return thresholds;
}();

/// A dot instead of the colour, at that distance from where patterns begin.
raster::Colour mix(raster::Colour colour, int x, int y) {
  const int red = colour >> 16 & 0xFF, green = colour >> 8 & 0xFF, blue = colour & 0xFF;
  const int brightness = (5 * red + 9 * green + 2 * blue) / 16;
  return brightness > kThresholds[(y & 7) * kPeriod + (x & 7)] ? 0xFFFFFF : 0;
}

// Half grey, 0x808080, passes 32 of the 64 thresholds. Pictures and hatches are left as they are.
gdi::Fill mixed(gdi::Fill fill) {
  if (fill.picture || fill.hatch) return fill;
  auto pattern = std::make_shared<raster::Brush::Pattern>();
  for (int i = 0; i < kPeriod * kPeriod; ++i)
    (*pattern)[i] = mix(fill.pattern ? (*fill.pattern)[i] : fill.colour, i % kPeriod, i / kPeriod);
  fill.pattern = pattern;
  return fill;
}

}  // namespace

void MixedColours::fill(const raster::Region& clip, const raster::Rect& area, const gdi::Fill& fill,
                        raster::Operation operation) {
  PictureSurface::fill(clip, area, mixed(fill), operation);
}

void MixedColours::copy(const raster::Region& clip, const gdi::Copy& copy) {
  // What can be seen of it, in full colours first.
  const raster::Rect seen = copy.area & clip.bounds() & picture().area();
  if (seen.isEmpty()) return;
  raster::Picture full({seen.width(), seen.height()});
  const raster::Region all(full.pixels().area());
  const raster::Point by = raster::Point{} - seen.corner();
  raster::fill({full.pixels(), all}, all.bounds(), 0xFFFFFF);
  // Scaled in full colour, as scaled dots would lose their pattern. The caller's operation waits
  // for the last copy, or it would be applied twice.
  auto wanted = copy;
  wanted.area = copy.area + by;
  wanted.operation = raster::Operation::kSource;
  PictureSurface(full.pixels(), nullptr).copy(all, wanted);
  for (int y = 0; y < seen.height(); ++y) {
    auto* row = reinterpret_cast<raster::Colour*>(full.pixels().row(y));
    for (int x = 0; x < seen.width(); ++x)
      row[x] = mix(row[x], seen.left + x - copy.fill.origin.x, seen.top + y - copy.fill.origin.y);
  }
  PictureSurface::copy(clip, {.area = seen,
                              .source = full.pixels(),
                              .part = full.pixels().area(),
                              .operation = copy.operation,
                              .fill = mixed(copy.fill)});
}

void MixedColours::draw(const raster::Region& clip, const gdi::Shape& shape) {
  auto drawn = shape;
  gdi::Fill inside;
  if (shape.inside) {
    inside = mixed(*shape.inside);
    drawn.inside = &inside;
  }
  std::optional<gdi::Stroke> outline;
  // Other outlines keep their colour. inside and outline stand outside the blocks because drawn
  // points to them until the base class is done.
  if (shape.outline && shape.outline->isGeometric) {
    outline.emplace(*shape.outline);
    outline->fill = mixed(outline->fill);
    drawn.outline = &*outline;
  }
  PictureSurface::draw(clip, drawn);
}

}  // namespace platform::printing
