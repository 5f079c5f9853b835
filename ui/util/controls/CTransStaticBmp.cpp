#include "ui/util/controls/CTransStaticBmp.h"

#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

IMPLEMENT_DYNAMIC(CTransStaticBmp, CStatic)
BEGIN_MESSAGE_MAP(CTransStaticBmp, CStatic)
  ON_WM_PAINT()
END_MESSAGE_MAP()

void CTransStaticBmp::OnPaint() {
  CPaintDC nothing(this);
}

void CTransStaticBmp::takePlaces() {
  CRect parent;
  GetParent()->GetWindowRect(parent);
  parentWidth_ = parent.Width();
  place_ = placeInParent(*this);
}

void CTransStaticBmp::Initialize(UINT id, COLORREF transparent, Position position, HINSTANCE module) {
  takePlaces();
  position_ = position;
  picture_ = std::make_unique<CTransparentBmp>();
  picture_->SetSaveBmp(keepsBackground_);
  picture_->SetMapSystemColors(mapsColours_);
  picture_->LoadTransparent(module, id, transparent, &place_);
}

void CTransStaticBmp::Initialize() {
  takePlaces();
  wantsBackground_ = true;
}

void CTransStaticBmp::ResetBkgnd(CDC* dc) {
  if (picture_) picture_->SetBkgnd(dc, &place_);
}

void CTransStaticBmp::DrawBmp(CDC* dc) {
  if (std::exchange(wantsBackground_, false)) ResetBkgnd(dc);
  draw(dc);
}

void CTransStaticBmp::DrawBmpWBkgnd(CDC* dc) {
  dc->FillSolidRect(place_, GetSysColor(COLOR_BTNFACE));
  draw(dc);
}

void CTransStaticBmp::draw(CDC* dc) {
  constexpr int kMargin = 6;
  CPoint corner;
  if (position_ == InParent) corner = place_.TopLeft();
  if (position_ == RightOfParent) corner.x = parentWidth_ - place_.Width() - kMargin;
  if (picture_) picture_->TransBlt(dc, corner.x, corner.y, place_.Width(), place_.Height());
}

}  // namespace kiv
