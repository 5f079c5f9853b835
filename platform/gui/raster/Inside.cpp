#include <algorithm>
#include <climits>

#include "platform/gui/raster/Figures.h"
#include "platform/gui/raster/RegionBuilder.h"

namespace platform::raster {

/// The first pixel whose middle does not lie before this coordinate.
static int pixelFrom(int coordinate) {
  return static_cast<int>((int64_t{coordinate} + 15) >> 4);
}

/// One line of an outline, walked from row to row. It always runs downwards, whatever its direction: so shapes on its
/// two sides meet the same pixels.
class Edge {
public:
  Edge(Point begin, Point end) : turn_(begin.y < end.y ? 1 : -1) {
    if (turn_ < 0) std::swap(begin, end);
    begin_ = begin;
    top_ = pixelFrom(begin.y);
    bottom_ = pixelFrom(end.y);
    high_ = int64_t{end.y} - begin.y;
    wide_ = int64_t{end.x} - begin.x;
  }

  int top() const { return top_; }
  int bottom() const { return bottom_; }
  /// The first pixel to the right of the line in this row.
  int x() const { return static_cast<int>(x_); }
  int turn() const { return turn_; }

  void startAt(int y) {
    const int64_t crossing = begin_.x * high_ + (int64_t{y} * 16 - begin_.y) * wide_;
    x_ = -floor(-crossing, 16 * high_);
    rounded_ = x_ * 16 * high_ - crossing;
    step_ = floor(wide_, high_);
    stepRest_ = 16 * (wide_ - step_ * high_);
  }

  void goDown() {
    x_ += step_;
    rounded_ -= stepRest_;
    if (rounded_ < 0) {
      x_++;
      rounded_ += 16 * high_;
    }
  }

private:
  static int64_t floor(int64_t number, int64_t by) { return number / by - (number % by < 0); }

  int turn_;
  Point begin_;
  int top_;
  int bottom_;
  int64_t high_;
  int64_t wide_;
  int64_t x_ = 0;
  /// By how much the pixel lies right of the line, in parts of 1 / (16 high): whole numbers cannot drift.
  int64_t rounded_ = 0;
  int64_t step_ = 0;
  int64_t stepRest_ = 0;
};

static std::vector<Edge> edgesOf(const Path& path, const Rect& area) {
  std::vector<Edge> edges;
  const auto add = [&](Point begin, Point end) {
    const Edge edge(begin, end);
    if (std::max(edge.top(), area.top) < std::min(edge.bottom(), area.bottom)) edges.push_back(edge);
  };
  for (const Figure& figure : figuresOf(path)) {
    for (size_t i = 1; i < figure.points.size(); i++) add(figure.points[i - 1], figure.points[i]);
    add(figure.points.back(), figure.points.front());
  }
  std::sort(edges.begin(), edges.end(),
            [](const Edge& one, const Edge& other) { return one.top() < other.top(); });
  return edges;
}

Region Path::inside(Filling filling) const {
  return inside(filling, {INT_MIN, INT_MIN, INT_MAX, INT_MAX});
}

Region Path::inside(Filling filling, const Rect& area) const {
  std::vector<Edge> edges = edgesOf(*this, area);
  std::vector<Edge> crossed;
  RegionBuilder builder;
  auto next = edges.begin();
  for (int y = 0; next != edges.end() || !crossed.empty(); y++) {
    if (crossed.empty()) y = std::max(next->top(), area.top);
    if (y >= area.bottom) break;
    for (; next != edges.end() && next->top() <= y; next++) {
      crossed.push_back(*next);
      crossed.back().startAt(y);
    }
    // From row to row the order hardly changes.
    for (size_t i = 1; i < crossed.size(); i++) {
      for (size_t j = i; j > 0 && crossed[j].x() < crossed[j - 1].x(); j--)
        std::swap(crossed[j], crossed[j - 1]);
    }
    int turns = 0;
    for (size_t i = 0; i + 1 < crossed.size(); i++) {
      turns += filling == Filling::kWinding ? crossed[i].turn() : 1;
      const int left = std::max(crossed[i].x(), area.left), right = std::min(crossed[i + 1].x(), area.right);
      const bool isInside = filling == Filling::kWinding ? turns != 0 : turns % 2 == 1;
      if (isInside && left < right) builder.addRun(left, right);
    }
    builder.endBand(y, y + 1);
    std::erase_if(crossed, [y](const Edge& edge) { return edge.bottom() <= y + 1; });
    for (Edge& edge : crossed) edge.goDown();
  }
  return builder.done();
}

}  // namespace platform::raster
