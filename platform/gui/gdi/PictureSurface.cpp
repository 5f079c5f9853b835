/*
 * Draws fills, copies, shapes and text into pixels in memory. Each operation gets its target from
 * canvas, which notes the area that may have changed, so that takeDrawn can tell the screen.
 * Shapes become regions that are filled, except for cosmetic outlines, which are traced pixel by
 * pixel. Paths count in sixteenths of a pixel, while widths, dashes and areas are in whole pixels
 * and are converted on the way.
 */
#include "platform/gui/gdi/PictureSurface.h"

#include <algorithm>
#include <climits>
#include <numeric>

#include "platform/gui/gdi/Adjustment.h"
#include "platform/gui/gdi/Codes.h"
#include "platform/gui/gdi/Objects.h"
#include "platform/gui/gdi/Palettes.h"
#include "platform/include/winuser.h"

namespace platform::gdi {
namespace {

// A pattern goes before the colour, which counts only without one.
raster::Brush brushOf(const Fill& fill) {
  return fill.pattern ? raster::Brush(*fill.pattern, fill.origin) : raster::Brush(fill.colour);
}

/// Only the lines, each bit of them a pixel.
void hatch(const raster::Canvas& to, const raster::Rect& area, const Fill& fill,
           raster::Operation operation) {
  const auto lines = linesOf(fill.hatch->style);
  // Eight rows as wide as the area, beginning where the pattern does.
  const auto before = [](int place, int origin) { return place - ((place - origin) & 7); };
  // For an area from 10 to 21 and an origin of 0, the rows begin at 8 and have (21 - 8 + 7) / 8 =
  // 2 bytes, enough up to 24. The & 7 rounds down for places left of the origin, too: -3 gives -8.
  const int left = before(area.left, fill.origin.x), pitch = (area.right - left + 7) / 8;
  std::vector<uint8_t> rows;
  for (auto line : lines) rows.insert(rows.end(), pitch, line);
  // The stamps reach beyond the area; the clip that the caller has narrowed cuts them off.
  for (int y = before(area.top, fill.origin.y); y < area.bottom; y += 8)
    raster::stamp(to, {left, y}, {rows.data(), pitch, {8 * pitch, 8}}, fill.hatch->colour, operation);
}

/// The picture side by side. To the operation it is a source instead of a brush.
void tile(const raster::Canvas& to, const raster::Rect& area, const Fill& fill, raster::Operation operation) {
  const auto& picture = fill.picture->pixels();
  const auto [width, height] = picture.size;
  const auto before = [](int place, int origin, int size) {
    // The remainder of a negative number is negative or 0 in C++. With a width of 10 and an origin
    // of 0, -3 leaves -3, which becomes 7, and the tile begins at -10.
    const int beyond = (place - origin) % size;
    return place - (beyond < 0 ? beyond + size : beyond);
  };
  // The code less 1 is a table of four bits for source and target. Repeated in both halves it
  // gives the same result whatever the brush is: 13 becomes 0xC and then 0xCC, a plain copy of the
  // source.
  const int table = binaryCode(operation) - 1;
  const auto bySource = static_cast<raster::Operation>(table | table << 4);
  for (int y = before(area.top, fill.origin.y, height); y < area.bottom; y += height)
    for (int x = before(area.left, fill.origin.x, width); x < area.right; x += width)
      raster::copy(to, {x, y, x + width, y + height}, picture, {}, bySource);
}

/// Whether 8 × 8 pixels, repeated, are the same.
bool isSmall(const raster::Picture& picture) {
  const auto [width, height] = picture.pixels().size;
  // True for sides of 1, 2, 4 and 8. Such a picture is left to the brush, others go through tile.
  return 8 % width == 0 && 8 % height == 0;
}

/// The path's points are middles of pixels, in sixteenths.
raster::Point pixelAt(raster::Point point) {
  // Adding 8 rounds to the nearest pixel: 23 gives 1, and 24 gives 2. The shift rounds down below
  // 0 as well.
  return {(point.x + 8) >> 4, (point.y + 8) >> 4};
}

raster::Rect around(const raster::Path& path) {
  // Inside out, so that the first point sets all four sides.
  raster::Rect box{INT_MAX, INT_MAX, INT_MIN, INT_MIN};
  for (const auto& step : path.steps()) {
    // A closing step has no point of its own; counting it would stretch the box to 0, 0.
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
    // Closing leads back to where the figure began, which is why its first point is kept.
    const raster::Point point = step.kind == raster::Path::Kind::kClose ? first : pixelAt(step.point);
    if (step.kind == raster::Path::Kind::kMove)
      first = point;
    else
      raster::line(to, last, point, pen);
    last = point;
  }
}

}  // namespace

// The run's own advances replace the widths of the font: 5, 5 and 7 make 17. This is the length
// along the line of writing, before it is turned.
int widthOf(const TextRun& text) {
  return text.advances.empty() ? text.font->letters().width(text.characters)
                               : std::accumulate(text.advances.begin(), text.advances.end(), 0);
}

raster::Rect around(const TextRun& text) {
  const auto& font = text.font->letters();
  const auto start = text.start, end = start + font.turned({widthOf(text), 0});
  // A line's height on every side is a generous guess, whatever way the text is turned. The box
  // only notes what may have changed, and cuts nothing off.
  const int margin = font.metrics().height();
  return {std::min(start.x, end.x) - margin, std::min(start.y, end.y) - margin,
          std::max(start.x, end.x) + margin, std::max(start.y, end.y) + margin};
}

PictureSurface::PictureSurface(const raster::Pixels& pixels, std::shared_ptr<const void> memory)
    : memory_(std::move(memory)), pixels_(pixels) {}

PictureSurface::PictureSurface(raster::Picture picture)
    : PictureSurface(picture.pixels(), std::make_shared<raster::Picture>(std::move(picture))) {}

int PictureSurface::capability(int what) const {
  constexpr int kDotsPerInch = 96;
  // An inch has 25.4 millimetres, so 1920 pixels give 1920 * 254 / 960 = 508.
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
    // The answer for devices with more than 8 bits a pixel.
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

// Whatever draws must come through here, or takeDrawn will not know of it. The area is only noted:
// the canvas is bounded by the clip alone.
raster::Canvas PictureSurface::canvas(const raster::Region& clip, const raster::Rect& area) {
  const raster::Rect changed = area & clip.bounds() & pixels_.area();
  // An empty rectangle must not be joined with: one at 0, 0 would stretch a change at 5, 5 up to
  // the corner.
  if (drawn_.isEmpty())
    drawn_ = changed;
  else if (!changed.isEmpty())
    drawn_ = {std::min(drawn_.left, changed.left), std::min(drawn_.top, changed.top),
              std::max(drawn_.right, changed.right), std::max(drawn_.bottom, changed.bottom)};
  return {pixels_, clip};
}

void PictureSurface::fill(const raster::Region& clip, const raster::Rect& area, const Fill& fill,
                          raster::Operation operation) {
  // Only a transparent hatch is stamped line by line, since what lies between its lines has to
  // stay.
  const bool isHatched = fill.hatch && fill.hatch->isTransparent;
  if (!isHatched && (!fill.picture || isSmall(*fill.picture)))
    return raster::fill(canvas(clip, area), area, brushOf(fill), operation);
  // Hatches and tiles are drawn whole, so the area has to become part of the clip. Its bounds also
  // keep the loops to what can be seen.
  const auto inside = clip & raster::Region(area & pixels_.area());
  const auto bounds = inside.bounds();
  (isHatched ? hatch : tile)(canvas(inside, bounds), bounds, fill, operation);
}

void PictureSurface::copy(const raster::Region& clip, const Copy& copy) {
  const auto& [area, source, part, shrinking, operation, fill, adjustment] = copy;
  // Colours are adjusted only where pixels are mixed, and then on a copy, for the source must stay
  // as it is.
  if (adjustment && shrinking == raster::Shrinking::kMix) {
    // A mirrored part has its left beyond its right, so its sides are sorted before it is cut to
    // the source.
    const raster::Rect taken =
        raster::Rect{std::min(part.left, part.right), std::min(part.top, part.bottom),
                     std::max(part.left, part.right), std::max(part.top, part.bottom)} &
        source.area();
    if (taken.isEmpty()) return;
    const auto picture = adjusted(source, taken, *adjustment);
    // The adjusted picture begins at the corner of what was taken: with that at 10, a part from 10
    // to 30 becomes 0 to 20. This copy carries no adjustment, so the call does not come back here.
    PictureSurface::copy(clip, {area, picture.pixels(), part + (raster::Point{} - taken.corner()), shrinking,
                                operation, fill});
    return;
  }
  const auto to = canvas(clip, area);
  // A mirrored side has a negative length, which differs from that of an upright area and so leads
  // to stretch.
  if (part.width() == area.width() && part.height() == area.height())
    raster::copy(to, area, source, part.corner(), operation, brushOf(fill));
  else
    raster::stretch(to, area, source, part, shrinking, operation, brushOf(fill));
}

void PictureSurface::draw(const raster::Region& clip, const Shape& shape) {
  if (shape.inside) {
    // The bounds spare the path the work outside the picture, and the clip then cuts exactly. The
    // inside comes first, so that the outline lies over it.
    const auto inside = shape.path.inside(shape.filling, clip.bounds() & pixels_.area()) & clip;
    PictureSurface::fill(inside, inside.bounds(), *shape.inside, shape.operation);
  }
  if (!shape.outline) return;
  const auto& [fill, width, dashes, gaps, walked, isGeometric, end, corner, mitreLimit] = *shape.outline;
  if (!isGeometric) {
    const auto path = shape.path.flattened();
    const auto to = canvas(clip, around(path));
    // Gaps with a colour are an unbroken line below, over which the dashes are drawn.
    if (raster::Pen pen{gaps.value_or(0), shape.operation}; gaps) trace(to, path, pen);
    raster::Pen pen{brushOf(fill), shape.operation, dashes, walked};
    trace(to, path, pen);
    // Hands back how far the dashes have come, so that the next line can go on from there.
    walked = pen.walked;
  } else {
    std::vector<int> lengths(dashes.begin(), dashes.end());
    // The path is in sixteenths, so a dash of 3 pixels becomes 48, and the width likewise.
    for (int& length : lengths) length *= 16;
    const auto line = shape.path.stroked(
        {.width = width * 16, .end = end, .corner = corner, .mitreLimit = mitreLimit, .dashes = lengths});
    // Winding, whatever the shape's own filling is: where a line crosses itself, alternate filling
    // would leave holes.
    const auto inside = line.inside(raster::Path::Filling::kWinding, clip.bounds() & pixels_.area()) & clip;
    PictureSurface::fill(inside, inside.bounds(), fill, shape.operation);
  }
}

// Draws the outline on a picture of one pixel that is thrown away, just for the count that draw
// keeps. Geometric lines do not change it.
void walk(const Shape& shape) {
  auto line = shape;
  line.inside = nullptr;
  PictureSurface(raster::Picture({1, 1})).draw({}, line);
}

void PictureSurface::write(const raster::Region& clip, const TextRun& text) {
  // The paper goes first, for the letters are written over it.
  if (text.paper) fill(clip, text.paper->area, {text.paper->colour}, raster::Operation::kBrush);
  const raster::TextStyle style{
      .brush = text.colour,
      .underlined = !text.isUnderlinedByOthers && text.font->description.lfUnderline != 0,
      .struckOut = !text.isUnderlinedByOthers && text.font->description.lfStrikeOut != 0,
      .advances = text.advances};
  raster::write(canvas(clip, around(text)), text.start, text.font->letters(), text.characters, style);
}

}  // namespace platform::gdi
