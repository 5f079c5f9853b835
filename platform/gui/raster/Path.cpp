#include "platform/gui/raster/Path.h"

#include <algorithm>
#include <cmath>

#include "platform/gui/raster/Figures.h"

namespace platform::raster {

/// Far beyond any paper. Within it products of coordinates fit into 64 bits.
static Point limited(Point point) {
  constexpr int kFarthest = 1 << 28;
  return {std::clamp(point.x, -kFarthest, kFarthest), std::clamp(point.y, -kFarthest, kFarthest)};
}

void Path::moveTo(Point point) {
  steps_.push_back({Kind::kMove, limited(point)});
}

void Path::lineTo(Point point) {
  steps_.push_back({Kind::kLine, limited(point)});
}

void Path::curveTo(Point first, Point second, Point end) {
  for (Point point : {first, second, end}) steps_.push_back({Kind::kCurve, limited(point)});
}

void Path::close() {
  steps_.push_back({Kind::kClose, {}});
}

void Path::add(const Path& other, Point by) {
  for (const Step& step : other.steps_) steps_.push_back({step.kind, limited(step.point + by)});
}

void Path::addEllipse(const Rect& rect) {
  addRoundedRect(rect, {rect.width(), rect.height()});
}

void Path::addRoundedRect(const Rect& rect, Size corner) {
  const auto [left, top, right, bottom] = rect;
  const int wide = std::min(corner.width, rect.width()) / 2,
            high = std::min(corner.height, rect.height()) / 2;
  const auto turn = [this](Point begin, Point corner, Point end) {
    // A quarter of a circle is a curve whose middle points lie so much of the way to the corner.
    constexpr double kBow = 0.5522847498;
    const auto towards = [&corner](Point point) {
      return point + Point{static_cast<int>(std::lround((corner.x - point.x) * kBow)),
                           static_cast<int>(std::lround((corner.y - point.y) * kBow))};
    };
    lineTo(begin);
    curveTo(towards(begin), towards(end), end);
  };
  moveTo({left, top + high});
  turn({left, top + high}, {left, top}, {left + wide, top});
  turn({right - wide, top}, {right, top}, {right, top + high});
  turn({right, bottom - high}, {right, bottom}, {right - wide, bottom});
  turn({left + wide, bottom}, {left, bottom}, {left, bottom - high});
  close();
}

/// A curve as so many lines that none strays from it by more than an eighth of a pixel.
static void flatten(const Point (&curve)[4], std::vector<Point>& points) {
  const auto bend = [](Point a, Point b, Point c) {
    return std::max(std::abs(int64_t{a.x} - 2 * int64_t{b.x} + c.x),
                    std::abs(int64_t{a.y} - 2 * int64_t{b.y} + c.y));
  };
  const int64_t most = std::max(bend(curve[0], curve[1], curve[2]), bend(curve[1], curve[2], curve[3]));
  const auto lines = std::clamp<int64_t>(std::llround(std::ceil(std::sqrt(0.375 * most))), 1, 1000);
  // Whole numbers, rounded once: a curve that is walked from its other end has the same points, so that neighbours
  // share it exactly.
  const int64_t whole = lines * lines * lines;
  for (int64_t gone = 1; gone <= lines; gone++) {
    const int64_t left = lines - gone;
    const int64_t weights[] = {left * left * left, 3 * left * left * gone, 3 * left * gone * gone,
                               gone * gone * gone};
    int64_t x = 0, y = 0;
    for (int i = 0; i < 4; i++) x += weights[i] * curve[i].x, y += weights[i] * curve[i].y;
    const auto rounded = [whole](int64_t sum) {
      return static_cast<int>(std::floor(static_cast<double>(sum) / static_cast<double>(whole) + 0.5));
    };
    points.push_back({rounded(x), rounded(y)});
  }
}

std::vector<Figure> figuresOf(const Path& path) {
  std::vector<Figure> figures;
  const std::span<const Path::Step> steps = path.steps();
  for (size_t i = 0; i < steps.size(); i++) {
    const auto [kind, point] = steps[i];
    if (kind == Path::Kind::kMove) {
      figures.push_back({{point}});
      continue;
    }
    if (figures.empty()) figures.push_back({{Point{}}});
    // A closed figure leaves the pen where it began.
    if (figures.back().isClosed) figures.push_back({{figures.back().points.front()}});
    std::vector<Point>& points = figures.back().points;
    switch (kind) {
      case Path::Kind::kLine:
        points.push_back(point);
        break;
      case Path::Kind::kCurve:
        flatten({points.back(), point, steps[i + 1].point, steps[i + 2].point}, points);
        i += 2;
        break;
      default:
        figures.back().isClosed = true;
    }
  }
  return figures;
}

Path Path::flattened() const {
  Path path;
  for (const Figure& figure : figuresOf(*this)) {
    path.moveTo(figure.points.front());
    for (size_t i = 1; i < figure.points.size(); i++) path.lineTo(figure.points[i]);
    if (figure.isClosed) path.close();
  }
  return path;
}

}  // namespace platform::raster
