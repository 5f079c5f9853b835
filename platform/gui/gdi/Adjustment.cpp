/*
 * Recolours pixels as a COLORADJUSTMENT asks. The constructor works out a table of 256 results for
 * each of red, green and blue, so pixels need no power of their own. The call operator looks the
 * three parts up and then mixes them, which tables of single parts can't do. The source pixels
 * stay as they are; the result is a new picture.
 */
#include "platform/gui/gdi/Adjustment.h"

#include <algorithm>
#include <cmath>

namespace platform::gdi {
namespace {

uint8_t limited(double part) {
  return static_cast<uint8_t>(std::lround(std::clamp(part, 0.0, 255.0)));
}

std::array<uint8_t, 256> curveOf(const COLORADJUSTMENT& wanted, WORD gamma) {
  constexpr double kOne = 10000;  // of gammas and references
  // White stays at least 0.01 above black, so the division below is never by zero.
  const double black = wanted.caReferenceBlack / kOne,
               white = std::max(wanted.caReferenceWhite / kOne, black + 0.01);
  std::array<uint8_t, 256> curve;
  for (size_t i = 0; i < curve.size(); ++i) {
    double value = std::clamp((static_cast<double>(i) / 255 - black) / (white - black), 0.0, 1.0);
    // A gamma of 20000 gives the power 0.5, which turns 0.25 into 0.5. A gamma of 0 counts as 1.
    value = std::pow(value, kOne / std::max<WORD>(gamma, 1));
    // Contrast stretches around the middle: at 100, 0.75 becomes 1. What leaves the range here is
    // cut in limited.
    value = (value - 0.5) * (1 + wanted.caContrast / 100.0) + 0.5 + wanted.caBrightness / 100.0;
    if (wanted.caFlags & CA_NEGATIVE) value = 1 - value;
    curve[i] = limited(255 * value);
  }
  return curve;
}

}  // namespace

Adjustment::Adjustment(const COLORADJUSTMENT& wanted)
    : red_(curveOf(wanted, wanted.caRedGamma)),
      green_(curveOf(wanted, wanted.caGreenGamma)),
      blue_(curveOf(wanted, wanted.caBlueGamma)),
      colourfulness_(wanted.caColorfulness),
      tint_(wanted.caRedGreenTint) {}

raster::Colour Adjustment::operator()(raster::Colour colour) const {
  double red = red_[colour >> 16 & 0xFF], green = green_[colour >> 8 & 0xFF], blue = blue_[colour & 0xFF];
  const double grey = (5 * red + 9 * green + 2 * blue) / 16;
  // At -100 only the grey is left: 0xFF8000 gives 2427 / 16, about 151.7, and so 0x989898.
  for (double* part : {&red, &green, &blue}) *part = grey + (*part - grey) * (1 + colourfulness_ / 100.0);
  red -= tint_ * 0.5;
  green += tint_ * 0.5;
  return static_cast<raster::Colour>(limited(red) << 16 | limited(green) << 8 | limited(blue));
}

raster::Picture adjusted(const raster::Pixels& pixels, const raster::Rect& part,
                         const COLORADJUSTMENT& wanted) {
  const Adjustment adjustment(wanted);
  raster::Picture picture({part.width(), part.height()});
  for (int y = 0; y < part.height(); ++y) {
    auto* row = reinterpret_cast<raster::Colour*>(picture.pixels().row(y));
    for (int x = 0; x < part.width(); ++x) row[x] = adjustment(pixels.at({part.left + x, part.top + y}));
  }
  return picture;
}

}  // namespace platform::gdi
