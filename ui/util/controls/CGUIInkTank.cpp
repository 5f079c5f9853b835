/*
 * Maps a colour and a level to the number of a picture and loads it. SetColor chooses the series
 * and keeps it for later; SetInkPercent stores the level and draws through DrawInkLevel.
 */
#include "ui/util/controls/CGUIInkTank.h"

#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

IMPLEMENT_DYNAMIC(CGUIInkTank, CTransStaticBmp)

CGUIInkTank::Series CGUIInkTank::seriesOf(InkColor colour, BmpType type) {
  static constexpr Series kBlacks[] = {{381, 389}, {191, 203}}, kFirst[] = {{334, 342}, {134, 142}},
                          kSecond[] = {{351, 359}, {151, 159}}, kThird[] = {{366, 374}, {166, 174}},
                          kColours[] = {{366, 374}, {221, 233}}, kPhotos[] = {{366, 374}, {271, 283}};
  static constexpr const Series* kSeries[] = {
      kBlacks, kFirst,   kSecond, kThird,   kColours, kPhotos,  kBlacks,
      kBlacks, kColours, kBlacks, kColours, kPhotos,  kColours,
  };
  const bool isKnown =
      colour >= 0 && colour < std::ssize(kSeries) && type >= kOldPictures && type <= kPictures;
  // The table follows the order of InkColor: kColour with kPictures gives 221 to 233. Unknown
  // input gives a first of 0, on which SetColor keeps the series it had.
  return isKnown ? kSeries[colour][type] : Series();
}

void CGUIInkTank::SetColor(InkColor colour) {
  if (const Series found = seriesOf(colour, type_); found.first) series_ = found;
}

UINT CGUIInkTank::picture() const {
  const auto [first, last] = series_;
  // In the series 221 to 233, -1 gives 220, 1 percent gives 222 and 50 percent gives 227 (6.97 cut
  // to 6).
  if (percent_ < 0 || percent_ > 100) return first - 1;
  if (percent_ == 0) return first;
  if (percent_ == 100) return last;
  // No tank looks empty that is not, and none full.
  return first + static_cast<UINT>(percent_ * static_cast<int>(last - first) / 100. + 0.96666);
}

void CGUIInkTank::SetInkPercent(int percent, HINSTANCE module) {
  percent_ = percent;
  DrawInkLevel(module);
}

void CGUIInkTank::DrawInkLevel(HINSTANCE module) {
  // Before a series is chosen nothing is drawn, but the level is kept.
  if (!series_.first) return;
  spy_.trace("m_iCurrentBmpID: %d", picture());
  Initialize(picture(), kTransparent, InParent, module);
  RedrawUnder(*this);
}

}  // namespace kiv
