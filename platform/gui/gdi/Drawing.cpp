// What winuser.h has of drawing rectangles; edges and controls are drawn in look/.

#include "platform/gui/gdi/Context.h"
#include "platform/include/winuser.h"

using namespace platform;
using namespace platform::gdi;

namespace {

/// Small numbers are the desktop's colours + 1.
std::shared_ptr<Brush> brushOf(HBRUSH handle) {
  // Handles up to 0xFF are taken as numbers: COLOR_WINDOW + 1 is 6 and asks for system colour 5.
  const auto number = reinterpret_cast<ULONG_PTR>(handle);
  return find<Brush>(number <= 0xFF ? GetSysColorBrush(static_cast<int>(number) - 1) : handle);
}

/// The rectangle's outermost pixels.
raster::Region edgeOf(const raster::Rect& area) {
  // Takes away the same rectangle drawn in by one pixel on each side: of 4 by 3 pixels, the inner
  // 2 by 1 go and 10 stay.
  return raster::Region(area) -
         raster::Region(raster::Rect{area.left + 1, area.top + 1, area.right - 1, area.bottom - 1});
}

}  // namespace

int WINAPI FillRect(HDC handle, const RECT* area, HBRUSH brushHandle) {
  auto brush = brushOf(brushHandle);
  ContextInUse context(handle);
  if (!brush || !context || !area) return 0;
  context->fill(context->toSurface(*area), *brush);
  return 1;
}

int WINAPI FrameRect(HDC handle, const RECT* area, HBRUSH brushHandle) {
  auto brush = brushOf(brushHandle);
  ContextInUse context(handle);
  if (!brush || !context || !area) return 0;
  const auto place = context->toSurface(*area);
  // A brush that gives no fill paints nothing, and the call still succeeds.
  if (auto fill = context->fillOf(*brush))
    context->surface()->fill(context->clip() & edgeOf(place), place, *fill, raster::Operation::kBrush);
  return 1;
}

BOOL WINAPI InvertRect(HDC handle, const RECT* area) {
  ContextInUse context(handle);
  if (!context || !area) return FALSE;
  context->fill(context->toSurface(*area), *context->brush, raster::Operation::kInvert);
  return TRUE;
}

BOOL WINAPI DrawFocusRect(HDC handle, const RECT* area) {
  static const auto kEverySecond = [] {
    raster::Brush::Pattern pattern;
    // With eight pixels to a row, i / 8 + i is odd just where row + column is odd, which makes a
    // chequerboard: pixel 8 is white, pixel 9 below and right of the first is black.
    for (size_t i = 0; i < pattern.size(); ++i) pattern[i] = (i / 8 + i) % 2 ? 0xFFFFFF : 0;
    return std::make_shared<raster::Brush::Pattern>(pattern);
  }();
  ContextInUse context(handle);
  if (!context || !area) return FALSE;
  const auto place = context->toSurface(*area);
  // Exclusive-or makes a second call with the same rectangle take the frame away again. That needs
  // the same pattern in the same place, so it is anchored at the context's origin and not at the
  // rectangle.
  context->surface()->fill(context->clip() & edgeOf(place), place,
                           {0, kEverySecond, context->toSurface(0, 0)}, raster::Operation::kXorBrush);
  return TRUE;
}
