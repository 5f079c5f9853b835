#include <algorithm>
#include <climits>

#include "platform/gui/raster/Figures.h"
#include "platform/gui/raster/RegionBuilder.h"

namespace platform::raster {

/// One line of an outline. It runs downwards whatever its direction was: so shapes on its two sides meet the same
/// pixels.
struct Border {
  Border(Point from, Point to)
      : upper(from.y < to.y ? from : to), lower(from.y < to.y ? to : from), turn(from.y < to.y ? 1 : -1) {}

  /// The rows whose middle it crosses. All of a path's coordinates are far from the limits of int.
  int top() const { return (upper.y + 15) >> 4; }
  int bottom() const { return (lower.y + 15) >> 4; }

  Point upper;
  Point lower;
  int turn;
};

/// Where a border crosses a row, and then the next one.
class Crossing {
public:
  Crossing(const Border& border, int y) : turn(border.turn), bottom(border.bottom()) {
    const int64_t high = int64_t{border.lower.y} - border.upper.y,
                  wide = int64_t{border.lower.x} - border.upper.x;
    const int64_t place = border.upper.x * high + (int64_t{y} * 16 - border.upper.y) * wide;
    unit_ = 16 * high;
    x = static_cast<int>(-floor(-place, unit_));
    beyond_ = x * unit_ - place;
    step_ = static_cast<int>(floor(wide, high));
    stepRest_ = 16 * (wide - step_ * high);
  }

  void goDown() {
    x += step_;
    beyond_ -= stepRest_;
    if (beyond_ < 0) {
      x++;
      beyond_ += unit_;
    }
  }
  bool operator<(const Crossing& other) const { return x < other.x; }

  /// The first pixel to the right of the border.
  int x;
  int turn;
  int bottom;

private:
  static int64_t floor(int64_t number, int64_t by) { return number / by - (number % by < 0); }

  int step_;
  int64_t stepRest_;
  /// How far the pixel's middle lies right of the border, in parts of a pixel: whole numbers cannot drift.
  int64_t beyond_;
  int64_t unit_;
};

static std::vector<Border> bordersOf(const Path& path, const Rect& area) {
  const std::vector<Figure> figures = figuresOf(path);
  size_t most = 0;
  for (const Figure& figure : figures) most += figure.points.size();
  std::vector<Border> borders;
  borders.reserve(most);
  const auto add = [&](Point from, Point to) {
    const Border border(from, to);
    if (std::max(border.top(), area.top) < std::min(border.bottom(), area.bottom)) borders.push_back(border);
  };
  for (const Figure& figure : figures) {
    for (size_t i = 1; i < figure.points.size(); i++) add(figure.points[i - 1], figure.points[i]);
    add(figure.points.back(), figure.points.front());
  }
  std::sort(borders.begin(), borders.end(),
            [](const Border& one, const Border& other) { return one.top() < other.top(); });
  return borders;
}

/// Sorts crossings of which the first `old` were in order one row above: few of them have changed places.
static void sort(std::vector<Crossing>& crossings, size_t old) {
  for (size_t i = 1; i < old; i++) {
    for (size_t j = i; j > 0 && crossings[j] < crossings[j - 1]; j--)
      std::swap(crossings[j], crossings[j - 1]);
  }
  if (old == crossings.size()) return;
  const auto fresh = crossings.begin() + static_cast<ptrdiff_t>(old);
  std::sort(fresh, crossings.end());
  std::inplace_merge(crossings.begin(), fresh, crossings.end());
}

Region Path::inside(Filling filling) const {
  return inside(filling, {INT_MIN, INT_MIN, INT_MAX, INT_MAX});
}

Region Path::inside(Filling filling, const Rect& area) const {
  const std::vector<Border> borders = bordersOf(*this, area);
  std::vector<Crossing> crossings;
  RegionBuilder builder;
  auto next = borders.begin();
  for (int y = 0; next != borders.end() || !crossings.empty(); y++) {
    if (crossings.empty()) y = std::max(next->top(), area.top);
    if (y >= area.bottom) break;
    const size_t old = crossings.size();
    for (; next != borders.end() && next->top() <= y; next++) crossings.emplace_back(*next, y);
    sort(crossings, old);

    int turns = 0;
    for (size_t i = 0; i + 1 < crossings.size(); i++) {
      turns += filling == Filling::kWinding ? crossings[i].turn : 1;
      const int left = std::max(crossings[i].x, area.left), right = std::min(crossings[i + 1].x, area.right);
      const bool isInside = filling == Filling::kWinding ? turns != 0 : turns % 2 == 1;
      if (isInside && left < right) builder.addRun(left, right);
    }
    builder.endBand(y, y + 1);
    std::erase_if(crossings, [y](const Crossing& crossing) { return crossing.bottom <= y + 1; });
    for (Crossing& crossing : crossings) crossing.goDown();
  }
  return builder.done();
}

}  // namespace platform::raster
