#include <algorithm>

#include "platform/gui/raster/Dashes.h"
#include "platform/gui/raster/Filler.h"

namespace platform::raster {

/// One of a line's two directions.
struct Way {
  Way(int from, int end) : from(from), length(std::abs(int64_t{end} - from)), sign(end < from ? -1 : 1) {}

  const int64_t from;
  const int64_t length;
  const int sign;
};

/// How many steps from the start end before this pixel border and how many before that one.
static std::pair<int64_t, int64_t> stepsWithin(const Way& way, int begin, int end) {
  return way.sign > 0 ? std::pair{begin - way.from, end - way.from}
                      : std::pair{way.from - end + 1, way.from - begin + 1};
}

void line(const Canvas& to, Point from, Point end, Pen& pen) {
  const Way x(from.x, end.x), y(from.y, end.y);
  const bool flat = x.length >= y.length;
  const Way &along = flat ? x : y, &across = flat ? y : x;
  const int64_t length = along.length;

  const Rect visible = to.clip.bounds() & to.pixels.area();
  const auto [first, last] =
      flat ? stepsWithin(x, visible.left, visible.right) : stepsWithin(y, visible.top, visible.bottom);
  const int64_t stop = std::min(length, last);
  int64_t step = std::max(int64_t{0}, first);
  Dashes dashes(pen.dashes, static_cast<double>(pen.walked + step));
  pen.walked += length;

  // A step goes to the nearest pixel; where two are equally near, to the left or upper one, wherever the line comes
  // from. Steps that stay in one row or column are drawn together.
  const int64_t half = across.sign > 0 ? length - 1 : length;
  Filler filler(to, pen.brush, pen.operation);
  while (step < stop) {
    const int64_t aside = (2 * step * across.length + half) / (2 * length);
    int64_t next = stop;
    if (across.length > 0) {
      next = std::min(next, (2 * length * (aside + 1) - half + 2 * across.length - 1) / (2 * across.length));
    }
    next =
        static_cast<int64_t>(std::min(static_cast<double>(next), static_cast<double>(step) + dashes.left()));
    if (dashes.draws()) {
      const auto begin = static_cast<int>(along.from + along.sign * (along.sign > 0 ? step : next - 1));
      const auto run = static_cast<int>(next - step);
      const auto row = static_cast<int>(across.from + across.sign * aside);
      filler.fill(flat ? Rect{begin, row, begin + run, row + 1} : Rect{row, begin, row + 1, begin + run});
    }
    dashes.walk(static_cast<double>(next - step));
    step = next;
  }
}

}  // namespace platform::raster
