#pragma once
// Windows with a caption stay where people can reach it: not beyond the screen, nor under a desktop's panels.

#include "platform/gui/raster/Shapes.h"

namespace platform {

/// The corner that is nearest to the window's and lets a piece of its caption be seen, long enough to drag it by.
raster::Point withinReach(const raster::Rect& window);
/// The nearest one with which all of it is seen; of a window too large for the monitor its upper left part.
raster::Point wholeInSight(const raster::Rect& window);

}  // namespace platform
