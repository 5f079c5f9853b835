#pragma once
#include <vector>

#include "platform/gui/raster/Path.h"

namespace platform::raster {

/// A part of a path drawn without lifting the pen, its curves made of lines.
struct Figure {
  std::vector<Point> points;
  bool isClosed = false;
};

std::vector<Figure> figuresOf(const Path& path);

}  // namespace platform::raster
