#include "platform/gui/windows/Reach.h"

#include <algorithm>

#include "platform/gui/screen/Screens.h"
#include "platform/include/winuser.h"

namespace platform {
namespace {

using raster::Point;
using raster::Rect;

/// Nearest to the wanted corner, of all that a monitor allows: `limits` makes of what is free there where corners may
/// lie, the last row and column included.
template <class Limits>
Point nearest(Point wanted, Limits limits) {
  Point best;
  int64_t least = INT64_MAX;
  for (const auto& monitor : screen::monitors()) {
    const Rect allowed = limits(monitor.free);
    const Point corner{std::clamp(wanted.x, allowed.left, allowed.right),
                       std::clamp(wanted.y, allowed.top, allowed.bottom)};
    const int64_t x = corner.x - wanted.x, y = corner.y - wanted.y, distance = x * x + y * y;
    if (distance >= least) continue;
    least = distance;
    best = corner;
  }
  return best;
}

}  // namespace

Point withinReach(const Rect& window) {
  // All buttons of a caption, and as much beside them.
  const int piece = std::min(window.width(), 6 * GetSystemMetrics(SM_CXSIZE));
  const int caption = GetSystemMetrics(SM_CYCAPTION) + GetSystemMetrics(SM_CYFRAME);
  return nearest(window.corner(), [&](const Rect& free) {
    return Rect{free.left + piece - window.width(), free.top, free.right - piece,
                std::max(free.top, free.bottom - caption)};
  });
}

Point wholeInSight(const Rect& window) {
  return nearest(window.corner(), [&](const Rect& free) {
    return Rect{free.left, free.top, std::max(free.left, free.right - window.width()),
                std::max(free.top, free.bottom - window.height())};
  });
}

}  // namespace platform
