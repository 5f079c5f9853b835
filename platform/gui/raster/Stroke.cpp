/*
 * Widens a path into the outline of its stroke by handing its steps to the loaded library. A
 * dashed stroke is first cut into one open figure for each drawn dash, so what goes to the library
 * is an ordinary path.
 */
#include <algorithm>

#include "platform/gui/raster/Dashes.h"
#include "platform/gui/raster/Figures.h"
#include "platform/gui/raster/Loaded.h"

namespace platform::raster {

/// Each dash as a figure of its own. One so short that rounding leaves nothing of it is still as long as its ends.
static Path cut(const Path& path, const Path::Stroke& stroke) {
  const bool hasEnds = stroke.end != Path::End::kFlat;
  Path pieces;
  for (Figure& figure : figuresOf(path)) {
    std::vector<Point>& points = figure.points;
    if (points.size() == 1) continue;
    if (figure.isClosed) points.push_back(points.front());
    // A figure without length would never enter the loop below and so vanish. A line to its own
    // start keeps it, whatever the dashes are.
    if (std::ranges::count(points, points.front()) == std::ssize(points)) {
      pieces.moveTo(points.front());
      pieces.lineTo(points.front());
      continue;
    }
    // Made once for each figure, so a dash runs on around corners and the pattern starts afresh
    // with the next figure.
    Dashes dashes(stroke.dashes, 0);
    if (dashes.draws()) pieces.moveTo(points.front());
    for (size_t i = 1; i < points.size(); i++) {
      const Point way = points[i] - points[i - 1];
      const double length = std::hypot(way.x, way.y);
      for (double gone = 0; gone < length;) {
        const double step = std::min(dashes.left(), length - gone);
        gone += step;
        // Measured from the start of the segment, so rounding does not add up. With way (3, 4) and
        // gone 2.5 of 5, the offset is (1.5, 2), rounded to (2, 2).
        const Point here = points[i - 1] + Point{static_cast<int>(std::lround(way.x * gone / length)),
                                                 static_cast<int>(std::lround(way.y * gone / length))};
        const bool drew = dashes.draws();
        if (drew && (hasEnds || here != pieces.steps().back().point)) pieces.lineTo(here);
        dashes.walk(step);
        if (!drew && dashes.draws()) pieces.moveTo(here);
      }
    }
  }
  return pieces;
}

Path Path::stroked(const Stroke& stroke) const {
  if (!stroke.dashes.empty()) return Path(Loaded::library().stroke(cut(*this, stroke).steps(), stroke));
  return Path(Loaded::library().stroke(steps(), stroke));
}

}  // namespace platform::raster
