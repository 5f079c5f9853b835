#pragma once
#include <array>

#include "platform/gui/raster/Pixels.h"
#include "platform/include/wingdi.h"

namespace platform::gdi {

/// What a COLORADJUSTMENT makes of colours, step by step: each part gets its range, gamma, contrast and brightness;
/// then all three together become more or less colourful, and redder or greener.
class Adjustment {
public:
  explicit Adjustment(const COLORADJUSTMENT& wanted);

  raster::Colour operator()(raster::Colour colour) const;

private:
  using Curve = std::array<uint8_t, 256>;
  Curve red_, green_, blue_;
  int colourfulness_, tint_;
};

/// The pixels that lie in the part, adjusted.
raster::Picture adjusted(const raster::Pixels& pixels, const raster::Rect& part,
                         const COLORADJUSTMENT& wanted);

}  // namespace platform::gdi
