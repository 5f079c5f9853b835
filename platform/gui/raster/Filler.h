/*
 * Cuts areas and masks to the clip region and draws their runs, asking the mixer only where one
 * plain colour does not do.
 */
#pragma once
#include "platform/gui/raster/Mixer.h"
#include "platform/gui/raster/Rows.h"

namespace platform::raster {

/// Fills many areas and masks with the same brush.
class Filler {
public:
  Filler(const Canvas& to, const Brush& brush, Operation operation)
      : to_(to),
        brush_(brush),
        paints_(operation == Operation::kBrush && brush.isPlain()),
        mixer_(operation, brush),
        rows_(to.pixels) {}

  void fill(const Rect& area);
  void stamp(Point corner, const Mask& mask);

private:
  void fillRow(Point at, int count);

  // Both are only referred to, so canvas and brush must outlive the Filler.
  const Canvas& to_;
  const Brush& brush_;
  const bool paints_;
  const Mixer mixer_;
  Rows rows_;
};

}  // namespace platform::raster
