#include "platform/gui/gdi/Context.h"

#include "platform/base/Immortal.h"

namespace platform::gdi {
namespace {

/// As far as coordinates go: in sixteenths of a pixel they still fit.
constexpr int64_t kFar = 1 << 26;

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
  FirstBitmap() { object->isStock = true; }

  const std::shared_ptr<Bitmap> object = std::make_shared<Bitmap>(onePixel());
  const HGDIOBJ handle = publish(object);
};

}  // namespace

State::State(std::shared_ptr<Surface> surface, raster::Point origin, raster::Region visible)
    : pen(stock<Pen>(BLACK_PEN)),
      brush(stock<Brush>(WHITE_BRUSH)),
      font(stock<Font>(SYSTEM_FONT)),
      palette(stock<Palette>(DEFAULT_PALETTE)) {
  place(std::move(surface), origin, std::move(visible));
}

State::State() : State(nullptr, {}, {}) {
  const auto& first = immortal<FirstBitmap>();
  bitmap.emplace();
  select(first.handle, first.object);
}

State::~State() {
  if (bitmap && bitmap->object) bitmap->object->isSelected = false;
}

void State::place(std::shared_ptr<Surface> surface, raster::Point origin, raster::Region visible) {
  surface_ = std::move(surface);
  origin_ = origin;
  visible_ = std::move(visible);
  clipTo(std::move(chosen_));
}

void State::clipTo(std::optional<raster::Region> region) {
  chosen_ = std::move(region);
  clip_ = chosen_ ? visible_ & (*chosen_ + origin_) : visible_;
}

bool State::select(HGDIOBJ handle, std::shared_ptr<Bitmap> object) {
  if (!bitmap) return false;
  if (object != bitmap->object && !object->isStock && object->isSelected.exchange(true)) return false;
  place(object->isStock ? onePixel() : object->surface, {}, raster::Region(object->pixels().area()));
  auto previous = std::exchange(*bitmap, {handle, std::move(object)});
  if (previous.object && previous.object != bitmap->object) previous.object->isSelected = false;
  return true;
}

raster::Point State::toSurface(int64_t x, int64_t y) const {
  return {limited(x - windowOrigin.x + origin_.x), limited(y - windowOrigin.y + origin_.y)};
}

raster::Rect State::toSurface(const RECT& rect) const {
  raster::Point corner = toSurface(rect.left, rect.top), end = toSurface(rect.right, rect.bottom);
  return {corner.x, corner.y, end.x, end.y};
}

std::optional<Fill> State::fillOf(const Brush& brush) const {
  if (brush.description.lbStyle == BS_NULL) return {};
  if (!brush.pattern) return Fill{colourOf(brush.description.lbColor)};
  auto pattern = brush.pattern;
  if (brush.isTwoColour) {
    auto coloured = std::make_shared<raster::Brush::Pattern>(*pattern);
    for (auto& pixel : *coloured) pixel = colourOf(pixel ? paperColour : textColour);
    pattern = coloured;
  }
  return Fill{0, pattern, origin_ + brushOrigin};
}

void State::fill(const raster::Rect& area, const Brush& brush, raster::Operation operation) {
  const auto code = static_cast<unsigned>(operation);
  const bool needsBrush = code >> 4 != (code & 0xF);
  const auto fill = fillOf(brush);
  if (fill || !needsBrush) surface_->fill(clip_, area, fill.value_or(Fill{}), operation);
}

void State::write(raster::Point corner, std::u16string_view text, const raster::Region& clip) {
  const auto& letters = font->letters();
  const auto& metrics = letters.metrics();
  TextRun run{font.object, text, {}, corner + raster::Point{0, metrics.ascent}, colourOf(textColour)};
  if (paperMode == OPAQUE)
    run.paper = {{corner.x, corner.y, corner.x + letters.width(text), corner.y + metrics.height()},
                 colourOf(paperColour)};
  surface_->write(clip, run);
}

}  // namespace platform::gdi
