#include "platform/gui/gdi/PictureSurface.h"

#include <algorithm>
#include <climits>

#include "platform/gui/gdi/Objects.h"
#include "platform/gui/gdi/Palettes.h"
#include "platform/include/winuser.h"

namespace platform::gdi {
namespace {

raster::Brush brushOf(const Fill& fill) {
  return fill.pattern ? raster::Brush(*fill.pattern, fill.origin) : raster::Brush(fill.colour);
}

/// The path's points are middles of pixels, in sixteenths.
raster::Point pixelAt(raster::Point point) {
  return {(point.x + 8) >> 4, (point.y + 8) >> 4};
}

raster::Rect around(const raster::Path& path) {
  raster::Rect box{INT_MAX, INT_MAX, INT_MIN, INT_MIN};
  for (const auto& step : path.steps()) {
    if (step.kind == raster::Path::Kind::kClose) continue;
    const auto [x, y] = pixelAt(step.point);
    box = {std::min(box.left, x), std::min(box.top, y), std::max(box.right, x + 1),
           std::max(box.bottom, y + 1)};
  }
  return box;
}

/// Single pixels along the path.
void trace(const raster::Canvas& to, const raster::Path& path, raster::Pen& pen) {
  raster::Point first, last;
  for (const auto& step : path.steps()) {
    const raster::Point point = step.kind == raster::Path::Kind::kClose ? first : pixelAt(step.point);
    if (step.kind == raster::Path::Kind::kMove)
      first = point;
    else
      raster::line(to, last, point, pen);
    last = point;
  }
}

}  // namespace

PictureSurface::PictureSurface(const raster::Pixels& pixels, std::shared_ptr<const void> memory)
    : memory_(std::move(memory)), pixels_(pixels) {}

PictureSurface::PictureSurface(raster::Picture picture)
    : PictureSurface(picture.pixels(), std::make_shared<raster::Picture>(std::move(picture))) {}

int PictureSurface::capability(int what) const {
  constexpr int kDotsPerInch = 96;
  auto millimetres = [](int pixels) { return pixels * 254 / (10 * kDotsPerInch); };
  switch (what) {
    case TECHNOLOGY:
      return DT_RASDISPLAY;
    case HORZRES:
      return GetSystemMetrics(SM_CXSCREEN);
    case VERTRES:
      return GetSystemMetrics(SM_CYSCREEN);
    case HORZSIZE:
      return millimetres(GetSystemMetrics(SM_CXSCREEN));
    case VERTSIZE:
      return millimetres(GetSystemMetrics(SM_CYSCREEN));
    case LOGPIXELSX:
    case LOGPIXELSY:
      return kDotsPerInch;
    case BITSPIXEL:
      return 32;
    case PLANES:
      return 1;
    case NUMCOLORS:
      return -1;
    case RASTERCAPS:
      return RC_BITBLT | RC_STRETCHBLT | (screenHasPalette() ? RC_PALETTE : 0);
    case SIZEPALETTE:
      return screenHasPalette() ? 256 : 0;
    default:
      return 0;
  }
}

raster::Canvas PictureSurface::canvas(const raster::Region& clip, const raster::Rect& area) {
  const raster::Rect changed = area & clip.bounds() & pixels_.area();
  if (drawn_.isEmpty())
    drawn_ = changed;
  else if (!changed.isEmpty())
    drawn_ = {std::min(drawn_.left, changed.left), std::min(drawn_.top, changed.top),
              std::max(drawn_.right, changed.right), std::max(drawn_.bottom, changed.bottom)};
  return {pixels_, clip};
}

void PictureSurface::fill(const raster::Region& clip, const raster::Rect& area, const Fill& fill,
                          raster::Operation operation) {
  raster::fill(canvas(clip, area), area, brushOf(fill), operation);
}

void PictureSurface::copy(const raster::Region& clip, const Copy& copy) {
  const auto& [area, source, part, shrinking, operation, fill, adjustment] = copy;
  const auto to = canvas(clip, area);
  if (part.width() == area.width() && part.height() == area.height())
    raster::copy(to, area, source, part.corner(), operation, brushOf(fill));
  else
    raster::stretch(to, area, source, part, shrinking, operation, brushOf(fill));
}

void PictureSurface::draw(const raster::Region& clip, const Shape& shape) {
  if (shape.inside) {
    const auto inside = shape.path.inside(shape.filling) & clip;
    raster::fill(canvas(inside, inside.bounds()), inside.bounds(), brushOf(*shape.inside), shape.operation);
  }
  if (!shape.outline) return;
  const auto& [fill, width, dashes, gaps, walked, isGeometric, end, corner, mitreLimit] = *shape.outline;
  const auto brush = brushOf(fill);
  if (!isGeometric) {
    const auto path = shape.path.flattened();
    const auto to = canvas(clip, around(path));
    if (raster::Pen pen{gaps.value_or(0), shape.operation}; gaps) trace(to, path, pen);
    raster::Pen pen{brush, shape.operation, dashes, walked};
    trace(to, path, pen);
    walked = pen.walked;
  } else {
    std::vector<int> lengths(dashes.begin(), dashes.end());
    for (int& length : lengths) length *= 16;
    const auto line = shape.path.stroked(
        {.width = width * 16, .end = end, .corner = corner, .mitreLimit = mitreLimit, .dashes = lengths});
    const auto inside = line.inside(raster::Path::Filling::kWinding) & clip;
    raster::fill(canvas(inside, inside.bounds()), inside.bounds(), brush, shape.operation);
  }
}

void PictureSurface::write(const raster::Region& clip, const TextRun& text) {
  const auto& font = text.font->letters();
  if (text.paper) fill(clip, text.paper->area, {text.paper->colour}, raster::Operation::kBrush);
  const raster::TextStyle style{.brush = text.colour,
                                .underlined = text.font->description.lfUnderline != 0,
                                .struckOut = text.font->description.lfStrikeOut != 0,
                                .advances = text.advances};
  // Slanted letters may reach a little beyond their own width.
  const auto& metrics = font.metrics();
  const int width = font.width(text.characters);
  raster::write(canvas(clip, {text.start.x - metrics.size, text.start.y - metrics.height(),
                              text.start.x + width + metrics.size, text.start.y + metrics.height()}),
                text.start, font, text.characters, style);
}

}  // namespace platform::gdi
