#pragma once
#include "platform/programs/rescomp/Drawing.h"

namespace rescomp {

/// Draws in hundredths of an area, so that a picture keeps its proportions in every size.
class Sketch {
public:
  Sketch(Drawing& drawing, const Rect& area) : drawing_(drawing), area_(area) {}

  Point at(Point place) const {
    return {area_.left + (place.x * area_.width() + 50) / 100,
            area_.top + (place.y * area_.height() + 50) / 100};
  }
  Rect at(const Rect& place) const {
    const Point corner = at(Point{place.left, place.top}), end = at(Point{place.right, place.bottom});
    return {corner.x, corner.y, end.x, end.y};
  }
  void fill(const Rect& place, Colour colour) { drawing_.fill(at(place), colour); }
  /// With a line around it.
  void polygon(std::vector<Point> points, Colour colour, Colour line) {
    for (Point& point : points) point = at(point);
    const Path outline = Drawing::polygon(points);
    drawing_.fill(outline, colour);
    drawing_.fill(outline.stroked({}), line);
  }
  void ellipse(const Rect& place, Colour colour) {
    Path path;
    path.addEllipse(Path::around(at(place)));
    drawing_.fill(path, colour);
  }

private:
  Drawing& drawing_;
  const Rect area_;
};

}  // namespace rescomp
