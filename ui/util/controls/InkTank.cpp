/*
 * Turns a percentage into the number of a picture and shows it on the button; until SetColor() has
 * found a series nothing is drawn.
 */
#include "ui/util/controls/InkTank.h"

#include <algorithm>

namespace kiv {

IMPLEMENT_DYNAMIC(InkTank, CTSAButton)

void InkTank::SetColor(InkColor colour) {
  if (colour > CGUIInkTank::kMissing) return;
  const bool isOwn = colour == CGUIInkTank::kMissing && type_ == CGUIInkTank::kPictures;
  const auto shared =
      CGUIInkTank::seriesOf(colour == CGUIInkTank::kMissing ? CGUIInkTank::kColour : colour, type_);
  if (shared.first) series_ = isOwn ? CGUIInkTank::Series{251, 263} : shared;
}

UINT InkTank::number() const {
  if (percent_ < 0 || percent_ > 100) return series_.first - 1;
  // In the series 251 to 263, 15 percent gives 1.8 + 0.5, cut to step 2, so picture 253. At 1
  // percent step 0 is raised to 1, as the first picture is kept for 0 percent.
  const auto step = static_cast<UINT>(percent_ * static_cast<int>(series_.last - series_.first) / 100. + 0.5);
  return series_.first + std::max(step, percent_ ? 1u : 0u);
}

void InkTank::SetInkPercent(int percent) {
  percent_ = percent;
  DrawInkLevel();
}

void InkTank::DrawInkLevel() {
  if (!series_.first) return;
  Initialize(number(), kTransparent);
  redraw();
}

}  // namespace kiv
