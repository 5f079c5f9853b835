/*
 * Draws pictures and outlines straight onto the control that serves as canvas. open() must come
 * first: it gets the device context and the width, and until then or after close() clearing and
 * outlining do nothing and DrawImage answers -2.
 */
#include "ui/scan/Canvas.h"

#include "ui/scan/image/Image.h"

namespace kiv {

void Canvas::open(CEdit& control, double share) {
  CRect area;
  control.GetRect(&area);
  width_ = area.right;
  share_ = share;
  context_ = std::make_unique<CClientDC>(&control);
}

void Canvas::ClearCanvas() {
  constexpr int kHeight = 900;
  if (context_) context_->FillSolidRect(0, 0, width_, kHeight, RGB(255, 255, 255));
}

int Canvas::DrawImage(HGLOBAL image, Resolution* drawn) {
  const ImageView view(image);
  if (!view.hasHeader()) return -2;
  if (!view.isKnown()) return -1;
  if (!view.isWhole() || !context_) return -2;
  BITMAPINFOHEADER& header = view.header();
  header.biHeight = view.height();
  const Resolution resolution = Resolution::of(header);
  // Written before the drawing, so the caller has the resolution even if StretchDIBits fails.
  // After an earlier return it is untouched.
  if (drawn) *drawn = resolution;

  const int width = view.width() - 1, height = view.height() - 1;
  context_->SetStretchBltMode(HALFTONE);
  const int rows = ::StretchDIBits(*context_, 0, 0, scaled(DrawnLength(width, resolution.x)),
                                   scaled(DrawnLength(height, resolution.y)), 0, 0, width, height,
                                   view.rows(), view.info(), DIB_RGB_COLORS, SRCCOPY);
  return rows ? 0 : -2;
}

void Canvas::drawOutline(const RECT& rect) {
  if (!context_) return;
  context_->MoveTo(rect.left, rect.top);
  context_->LineTo(rect.left, rect.bottom);
  context_->LineTo(rect.right, rect.bottom);
  context_->LineTo(rect.right, rect.top);
  // LineTo leaves out its end point, but here that is the first corner, which the first line has
  // drawn.
  context_->LineTo(rect.left, rect.top);
}

}  // namespace kiv
