#include <array>

#include "platform/gui/gdi/Context.h"

using namespace platform;
using namespace platform::gdi;

namespace {

raster::Point middle(raster::Point pixel) {
  return {pixel.x * 16, pixel.y * 16};
}

/// Dashes in pixels, by the pen's style.
std::span<const int> dashesOf(UINT style) {
  static constexpr std::array<int, 2> kDash{18, 6}, kDot{3, 3};
  static constexpr std::array<int, 4> kDashDot{9, 6, 3, 6};
  static constexpr std::array<int, 6> kDashDotDot{9, 3, 3, 3, 3, 3};
  switch (style) {
    case PS_DASH:
      return kDash;
    case PS_DOT:
      return kDot;
    case PS_DASHDOT:
      return kDashDot;
    case PS_DASHDOTDOT:
      return kDashDotDot;
    default:
      return {};
  }
}

void draw(State& context, const raster::Path& path, const Fill* inside) {
  const LOGPEN& pen = context.pen->description;
  const int width = pen.lopnWidth.x;
  const auto dashes = width > 1 ? std::span<const int>() : dashesOf(pen.lopnStyle);
  std::optional<raster::Colour> gaps;
  if (!dashes.empty() && context.paperMode == OPAQUE) gaps = colourOf(context.paperColour);
  const Stroke outline{{colourOf(pen.lopnColor)}, width, dashes, gaps, context.walked, width > 1};
  context.surface()->draw(
      context.clip(),
      {.path = path, .inside = inside, .outline = pen.lopnStyle == PS_NULL ? nullptr : &outline});
}

}  // namespace

BOOL WINAPI MoveToEx(HDC handle, int x, int y, LPPOINT previous) {
  ContextInUse context(handle);
  if (!context) return FALSE;
  context->walked = 0;
  const auto before = std::exchange(context->position, {x, y});
  if (previous) *previous = {before.x, before.y};
  return TRUE;
}

BOOL WINAPI LineTo(HDC handle, int x, int y) {
  ContextInUse context(handle);
  if (!context) return FALSE;
  raster::Path path;
  path.moveTo(middle(context->toSurface(context->position.x, context->position.y)));
  path.lineTo(middle(context->toSurface(x, y)));
  draw(*context, path, nullptr);
  context->position = {x, y};
  return TRUE;
}

BOOL WINAPI Rectangle(HDC handle, int left, int top, int right, int bottom) {
  ContextInUse context(handle);
  if (!context) return FALSE;
  const auto area = context->toSurface(
      RECT{std::min(left, right), std::min(top, bottom), std::max(left, right), std::max(top, bottom)});
  if (area.isEmpty()) return TRUE;
  const auto first = middle(area.corner()), last = middle({area.right - 1, area.bottom - 1});
  raster::Path path;
  path.moveTo(first);
  path.lineTo({last.x, first.y});
  path.lineTo(last);
  path.lineTo({first.x, last.y});
  path.close();
  const auto inside = context->fillOf(*context->brush);
  int64_t walked = std::exchange(context->walked, 0);
  draw(*context, path, inside ? &*inside : nullptr);
  context->walked = walked;
  return TRUE;
}
