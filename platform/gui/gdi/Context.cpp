/*
 * Keeps what a device context draws with and turns its calls into calls of a surface. Callers'
 * coordinates become those of the surface through the origins, and the clip is kept in surface
 * coordinates, worked out anew whenever the place or the chosen region changes. Brushes and pens
 * are resolved into fills at the moment of drawing, because their colours can depend on the text
 * and background colours of the context. Contexts in memory differ in having a bitmap, whose
 * surface they draw on.
 */
#include "platform/gui/gdi/Context.h"

#include "platform/base/Immortal.h"
#include "platform/gui/gdi/Codes.h"

namespace platform::gdi {
namespace {

/// As far as coordinates go: in sixteenths of a pixel they still fit.
constexpr int64_t kFar = 1 << 26;

// Callers add in 64 bits first, so that sums beyond an int arrive here whole and end at the limit
// rather than wrap around.
int limited(int64_t coordinate) {
  return static_cast<int>(std::clamp(coordinate, -kFar, kFar));
}

template <class T>
Selected<T> stock(int which) {
  HGDIOBJ handle = GetStockObject(which);
  return {handle, find<T>(handle)};
}

std::shared_ptr<PictureSurface> onePixel() {
  return std::make_shared<PictureSurface>(raster::Picture({1, 1}, raster::Format::k1, {0, 0xFFFFFF}));
}

/// What contexts in memory begin with: one handle for all, but each draws on a pixel of its own.
struct FirstBitmap {
  // As a stock object it can be in many contexts at once; select neither marks it as taken nor
  // draws on its own surface.
  FirstBitmap() { object->isStock = true; }

  const std::shared_ptr<Bitmap> object = std::make_shared<Bitmap>(onePixel());
  const HGDIOBJ handle = publish(object);
};

}  // namespace

Tools::Tools()
    : pen(stock<Pen>(BLACK_PEN)),
      brush(stock<Brush>(WHITE_BRUSH)),
      font(stock<Font>(SYSTEM_FONT)),
      palette(stock<Palette>(DEFAULT_PALETTE)) {}

State::State(std::shared_ptr<Surface> surface, raster::Point origin, raster::Region visible) {
  place(std::move(surface), origin, std::move(visible));
}

// An engaged bitmap is what makes this a context in memory. It has to be there before select,
// which refuses contexts without one.
State::State() : State(nullptr, {}, {}) {
  const auto& first = immortal<FirstBitmap>();
  bitmap.emplace();
  select(first.handle, first.object);
}

State::~State() {
  // Frees the bitmap for other contexts.
  if (bitmap && bitmap->object) bitmap->object->isSelected = false;
}

void State::place(std::shared_ptr<Surface> surface, raster::Point origin, raster::Region visible) {
  surface_ = std::move(surface);
  origin_ = origin;
  visible_ = std::move(visible);
  // The chosen region stays the same, but the clip depends on the origin and the visible region,
  // which have just changed.
  clipTo(std::move(chosen_));
}

void State::clipTo(std::optional<raster::Region> region) {
  chosen_ = std::move(region);
  // The chosen region is relative to the origin, so it moves along with it. Chosen as 0 to 10 with
  // the origin at 5, it covers 5 to 15 of the surface, cut to what is visible.
  clip_ = chosen_ ? visible_ & (*chosen_ + origin_) : visible_;
}

void State::clipTo(const raster::Region& region, int how) {
  // The region comes in surface coordinates and is stored relative to the origin.
  const auto chosen = region + (raster::Point{} - origin_);
  // Without a choice so far, the visible region stands in for it, so that RGN_DIFF, for example,
  // takes its piece out of all that can be seen.
  const auto before = chosen_ ? *chosen_ : visible_ + (raster::Point{} - origin_);
  switch (how) {
    case RGN_AND:
      return clipTo(before & chosen);
    case RGN_OR:
      return clipTo(before | chosen);
    case RGN_XOR:
      return clipTo(before ^ chosen);
    case RGN_DIFF:
      return clipTo(before - chosen);
    default:
      return clipTo(chosen);
  }
}

void State::restart() {
  // Replaces only the Tools part with a fresh one. Dropping the choice afterwards makes the clip
  // the whole visible region again.
  static_cast<Tools&>(*this) = {};
  clipTo(std::nullopt);
}

bool State::select(HGDIOBJ handle, std::shared_ptr<Bitmap> object) {
  if (!bitmap) return false;
  // The exchange tests and marks in one step, so two contexts can't both take the bitmap.
  // Selecting the one that is already here skips this, as its mark is set. A refusal changes
  // nothing.
  if (object != bitmap->object && !object->isStock && object->isSelected.exchange(true)) return false;
  place(object->isStock ? onePixel() : object->surface, {}, raster::Region(object->pixels().area()));
  auto previous = std::exchange(*bitmap, {handle, std::move(object)});
  // The mark of the old bitmap is cleared only if another one has replaced it.
  if (previous.object && previous.object != bitmap->object) previous.object->isSelected = false;
  return true;
}

raster::Point State::toSurface(int64_t x, int64_t y) const {
  // With the window origin at 10 and the context at 100, an x of 15 becomes 105.
  return {limited(x - windowOrigin.x + origin_.x), limited(y - windowOrigin.y + origin_.y)};
}

raster::Rect State::toSurface(const RECT& rect) const {
  raster::Point corner = toSurface(rect.left, rect.top), end = toSurface(rect.right, rect.bottom);
  return {corner.x, corner.y, end.x, end.y};
}

std::optional<Fill> State::fillOf(const Brush& brush) const {
  const auto& [style, colour, hatch] = brush.description;
  if (style == BS_NULL) return {};
  // The pattern begins at the brush origin, which counts from the origin of the context.
  Fill fill{colourOf(colour), brush.pattern, origin_ + brushOrigin};
  if (style == BS_SOLID) return fill;
  if (style == BS_HATCHED)
    fill.hatch = {static_cast<int>(hatch), fill.colour, colourOf(paperColour), paperMode == TRANSPARENT};
  fill.picture = brush.picture;
  // In a hatch, 1 is a line in the brush's colour and 0 a gap in the background colour. In a
  // two-coloured bitmap, 1 takes the background colour and 0 the text colour, so here the name ink
  // goes with the background.
  if (brush.isTwoColour || fill.hatch) {
    const auto ink = colourOf(fill.hatch ? colour : paperColour),
               paper = colourOf(fill.hatch ? paperColour : textColour);
    // The brush may be shared, so its pattern of numbers is copied before it is coloured.
    auto coloured = std::make_shared<raster::Brush::Pattern>(*brush.pattern);
    for (auto& pixel : *coloured) pixel = pixel ? ink : paper;
    fill.pattern = coloured;
  }
  return fill;
}

void State::fill(const raster::Rect& area, const Brush& brush, raster::Operation operation) {
  const auto code = static_cast<unsigned>(operation);
  // The upper four bits of the code are the results where the brush is 1, the lower four those
  // where it is 0. If they are equal, as in 0x55, the brush has no effect, and even a null brush
  // lets the operation through. For 0xF0 they differ, and a null brush draws nothing.
  const bool needsBrush = code >> 4 != (code & 0xF);
  const auto fill = needsBrush ? fillOf(brush) : Fill{};
  if (fill) surface_->fill(clip_, area, *fill, operation);
}

void State::copy(const Copy& copy) {
  surface_->copy(clip_, copy);
}

void State::draw(const raster::Path& figure, bool isFilled, bool isOutlined) {
  // While a path is open, figures are collected in it and nothing is drawn.
  if (path && path->isOpen) return path->path.add(figure);
  const Pen& line = *pen;
  const UINT style = line.description.lopnStyle;
  std::vector<int> dashes = line.dashes;
  // Dashes of pens that aren't geometric count in steps of the surface. The lengths are a copy, so
  // the pen keeps its own.
  if (!line.isGeometric && style != PS_ALTERNATE)
    for (int& length : dashes) length *= surface_->styleStep();
  std::optional<raster::Colour> gaps;
  // Gaps are filled only for opaque pens that aren't geometric.
  if (!dashes.empty() && paperMode == OPAQUE && !line.isGeometric) gaps = colourOf(paperColour);
  const auto outlineFill = fillOf(*line.brush);
  const Stroke outline{outlineFill.value_or(Fill{}),
                       line.description.lopnWidth.x,
                       dashes,
                       gaps,
                       walked,
                       line.isGeometric,
                       line.end,
                       line.corner,
                       mitreLimit};
  // The figure below points to inside and outline, so both must live until the surface has drawn
  // it.
  const auto inside = fillOf(*brush);
  surface_->draw(clip_, {.path = figure,
                         .filling = fillMode == WINDING ? raster::Path::Filling::kWinding
                                                        : raster::Path::Filling::kAlternate,
                         .inside = isFilled && inside ? &*inside : nullptr,
                         .outline = isOutlined && outlineFill ? &outline : nullptr,
                         .operation = gdi::binaryOperation(binaryOperation),
                         .isTransparent = paperMode == TRANSPARENT});
}

// A turned text comes to the surface without ground and lines: no rectangle of a device is turned.
void State::write(raster::Point place, raster::Point corner, std::u16string_view text,
                  const raster::Region& clip, std::span<const int> advances) {
  const auto& letters = font->letters();
  const auto& metrics = letters.metrics();
  const bool isTurned = letters.isTurned();
  // The line on which the letters stand; underline and strikeout are measured from it.
  const int line = corner.y + metrics.ascent;
  // Only the offset from place is turned, so the text turns around place.
  TextRun run{.font = font.object,
              .characters = text,
              .advances = advances,
              .start = place + letters.turned({corner.x, line}),
              .colour = colourOf(textColour),
              .isUnderlinedByOthers = isTurned};
  const int end = corner.x + widthOf(run);
  const raster::Rect all{corner.x, corner.y, end, corner.y + metrics.height()};
  // The ground comes before the letters, or it would cover them. Level text hands its ground to
  // the surface with the run.
  if (paperMode == OPAQUE && isTurned) fillTurned(place, all, colourOf(paperColour), clip);
  if (paperMode == OPAQUE && !isTurned) run.paper = {all + place, colourOf(paperColour)};
  surface_->write(clip, run);
  const auto drawLine = [&](bool isWanted, int below) {
    const int top = line + below;
    // For level text nothing is drawn here, since the run leaves these lines to the surface.
    if (isTurned && isWanted)
      fillTurned(place, {corner.x, top, end, top + metrics.lineThickness}, run.colour, clip);
  };
  drawLine(font->description.lfUnderline, metrics.underline);
  drawLine(font->description.lfStrikeOut, metrics.strikeOut);
}

void State::fillTurned(raster::Point place, const raster::Rect& level, raster::Colour colour,
                       const raster::Region& clip) {
  const auto& [left, top, right, bottom] = level;
  raster::Path path;
  // The rectangle is relative to place: each corner is turned first and moved there afterwards.
  // The corners follow one another around the edge, so that the sides don't cross.
  path.moveTo(middle(place) + font->letters().turned(middle({left, top})));
  for (const raster::Point corner : {raster::Point{right, top}, {right, bottom}, {left, bottom}})
    path.lineTo(middle(place) + font->letters().turned(middle(corner)));
  path.close();
  // A plain colour, whatever brush the context has selected.
  const Fill inside{colour};
  surface_->draw(clip, {.path = path, .inside = &inside});
}

}  // namespace platform::gdi
