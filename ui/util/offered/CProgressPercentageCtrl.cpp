/*
 * Draws a percentage as a row of four pictures on the parent's context, at the place that
 * Initialize noted. InitializeBmps must have loaded the pictures, or nothing is drawn;
 * UpdatePercent only stores the number for the next drawing.
 */
#include "ui/util/offered/CProgressPercentageCtrl.h"

#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CProgressPercentageCtrl, CStatic)
  ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

void CProgressPercentageCtrl::InitializeBmps() {
  // The order makes a digit its own index: 310 is the nought, 301 to 309 follow, then come kBlank
  // and kPercentSign.
  constexpr UINT kIds[kPictures] = {310, 301, 302, 303, 304, 305, 306, 307, 308, 309, 311, 300};
  pictures_.clear();
  for (UINT id : kIds) {
    auto& picture = *pictures_.emplace_back(std::make_unique<CTransparentBmp>());
    picture.SetOverlap(TRUE);
    picture.LoadTransparent(id, kTransparent, TRUE, nullptr);
  }
}

void CProgressPercentageCtrl::Initialize() {
  place_ = placeInParent(*this);
}

void CProgressPercentageCtrl::DrawPercentageCtrl(CDC* dc) {
  if (pictures_.empty()) return;
  const bool isHundred = percent_ >= 100;
  const int blank = pictures_[kBlank]->ReturnWidth(), height = pictures_[kBlank]->ReturnHeight();
  const int sign = pictures_[kPercentSign]->ReturnWidth();
  int left = place_.left;
  auto draw = [&](int picture, int cellWidth, int width) {
    const CRect cell(left, place_.top, left + cellWidth, place_.bottom);
    left += cellWidth;
    if (picture < 0) return;
    pictures_[picture]->SetBkgnd(dc, &cell);
    pictures_[picture]->TransBlt(dc, cell.left, cell.top, width, height);
  };
  // 7 gives blank, blank, 7; 42 gives blank, 4, 2; 100 gives 1, 0, 0.
  draw(isHundred ? 1 : kBlank, blank, blank);
  draw(isHundred ? 0 : percent_ > 9 ? percent_ / 10 : kBlank, pictures_[1]->ReturnWidth(), blank);
  draw(percent_ % 10, pictures_[0]->ReturnWidth(), blank);
  draw(kPercentSign, sign, sign);
}

}  // namespace kiv
