#include "ui/util/offered/CBitmapProgressCtrl.h"

#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CBitmapProgressCtrl, CStatic)
  ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

void CBitmapProgressCtrl::InitializeBmp(UINT id, COLORREF transparent) {
  place_ = placeInParent(*this);
  CBitmap bitmap;
  bitmap.Attach(LoadImageA(AfxGetResourceHandle(), MAKEINTRESOURCEA(id), IMAGE_BITMAP, place_.Width(),
                           place_.Height(), LR_CREATEDIBSECTION | LR_LOADMAP3DCOLORS));
  opaque_.Attach(CTransparentBmp::BitmapToRegion(bitmap, kTransparent, nullptr));
  if (opaque_.GetSafeHandle()) ::OffsetRgn(opaque_, place_.left, place_.top);
  picture_ = std::make_unique<CTransparentBmp>();
  picture_->SetSaveBmp(TRUE);
  picture_->SetOverlap(TRUE);
  picture_->LoadTransparent(id, transparent, &place_);
  position_ = 0;
}

int CBitmapProgressCtrl::SetPos(int percent) {
  return position_ = percent;
}

void CBitmapProgressCtrl::SetShowText(BOOL shows) {
  if (m_hWnd && shows != showsText_) Invalidate();
  showsText_ = shows;
}

/// Parts of pixels do not show.
CRect CBitmapProgressCtrl::shownPart() const {
  const float height = static_cast<float>(place_.Height()), width = static_cast<float>(place_.Width());
  const int down = static_cast<int>(static_cast<float>(position_) * (height * 0.01f));
  const int across = static_cast<int>(static_cast<float>(position_) * (width * 0.01f));
  CRect part = place_;
  switch (direction_) {
    case kUp:
      part.top = part.bottom - down;
      break;
    case kBelow:
      part.top += down;
      break;
    case kLeft:
      part.left = part.right - across;
      break;
    default:
      part.right -= static_cast<int>(width - static_cast<float>(position_) * (width * 0.01f));
  }
  return part;
}

HRGN CBitmapProgressCtrl::GetClipRgn() {
  const CRect part = shownPart();
  visible_.CreateRectRgnIndirect(&part);
  if (opaque_.GetSafeHandle()) ::CombineRgn(visible_, visible_, opaque_, RGN_AND);
  return visible_;
}

void CBitmapProgressCtrl::DrawProgressCtrl(CDC* dc) {
  if (!picture_) return;
  ::OffsetRgn(GetClipRgn(), -place_.left, -place_.top);
  picture_->SetClipRgn(visible_);
  picture_->TransBlt(dc, place_.left, place_.top, 0, 0);
}

}  // namespace kiv
