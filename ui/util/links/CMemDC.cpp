/*
 * Collects drawing in a bitmap as large as the target's clip box and copies it over in the
 * destructor, so the target must live longer. When printing, it draws straight on the target.
 */
#include "ui/util/links/CMemDC.h"

namespace kiv {
IMPLEMENT_DYNAMIC(CMemDC, CDC)

CMemDC::CMemDC(CDC* target) : target_(target) {
  m_bPrinting = target->IsPrinting();
  if (m_bPrinting) {
    Attach(*target);
    return;
  }
  CreateCompatibleDC(target);
  target->GetClipBox(&area_);
  if (area_.IsRectEmpty()) return;
  bitmap_.CreateCompatibleBitmap(target, area_.Width(), area_.Height());
  previousBitmap_ = ::SelectObject(*this, bitmap_);
  // Drawing keeps the target's coordinates: with a clip box from (30, 40) that point falls on the
  // bitmap's corner.
  SetWindowOrg(area_.TopLeft());
}

CMemDC::CMemDC(CDC* target, const CRect&) : CMemDC(target) {}

CMemDC::~CMemDC() {
  if (m_bPrinting) {
    // The handle belongs to the target and must not be deleted with this object.
    Detach();
  } else if (previousBitmap_) {
    target_->BitBlt(area_.left, area_.top, area_.Width(), area_.Height(), this, area_.left, area_.top,
                    SRCCOPY);
    ::SelectObject(*this, previousBitmap_);
  }
}

}  // namespace kiv
