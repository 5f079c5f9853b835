#pragma once
#include <afxwin.h>

namespace kiv {

/// Draws off the screen, so that nothing flickers: what is drawn in it appears at once when it goes.
///
///   void Page::OnPaint() {
///     CPaintDC screen(this);
///     CMemDC context(&screen);
///     context.FillSolidRect(...);
///   }
///
/// It begins black and covers what is to be painted, the target's clip box, in the target's coordinates. A document
/// that is printed is drawn directly.
class CMemDC : public CDC {
  DECLARE_DYNAMIC(CMemDC)
public:
  explicit CMemDC(CDC* target);
  /// The same: the clip box holds, whatever the area.
  CMemDC(CDC* target, const CRect& area);
  ~CMemDC() override;

  // Stands where a pointer to a context is expected.
  CMemDC* operator->() { return this; }
  operator CMemDC*() { return this; }

private:
  CBitmap bitmap_;
  HGDIOBJ previousBitmap_ = nullptr;
  CDC* const target_;
  CRect area_;
};

}  // namespace kiv
