#pragma once
#include <memory>

#include "ui/scan/image/Geometry.h"

namespace kiv {

/// The part of the main window where pictures are drawn. Its device context is got once, for the whole run.
class Canvas {
public:
  /// Pictures are drawn in that share of their usual size.
  void open(CEdit& control, double share);
  void close() { context_.reset(); }
  /// Null while there is no window.
  CDC* context() { return context_.get(); }
  int getWidth() const { return width_; }
  /// From the usual size to the one here.
  int scaled(int length) const { return static_cast<int>(length * share_); }
  CRect scaled(const RECT& rect) const {
    return {scaled(rect.left), scaled(rect.top), scaled(rect.right), scaled(rect.bottom)};
  }

  void ClearCanvas();
  /// From the upper left corner, a page in the canvas's size. Makes the height in its header positive. 0 when it is
  /// drawn, -1 when its pixels have neither 1, 8 nor 24 bits, -2 when it is none.
  int DrawImage(HGLOBAL image, Resolution* drawn = nullptr);
  /// Closed, with the current pen.
  void drawOutline(const RECT& rect);

private:
  std::unique_ptr<CClientDC> context_;
  int width_ = 0;
  double share_ = 1;
};

}  // namespace kiv
