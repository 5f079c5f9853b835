/*
 * Copies the pixels once, when the object is made, so at(), count() and comparisons see that
 * moment even if the window is drawn again later. Both constructors go through read(), which blits
 * into a bitmap of its own and turns that into COLORREFs row by row.
 */
#pragma once
// The pixels of a window or of any device context, as they are now:
//
//   EXPECT_EQ(Pixels(window).at(3, 4), RGB(255, 0, 0));

#include <afxwin.h>

#include <algorithm>
#include <vector>

namespace kiv {

class Pixels {
public:
  /// Its client area, with all that stands in it.
  explicit Pixels(CWnd& window) {
    CRect area;
    window.GetClientRect(&area);
    CClientDC context(&window);
    read(context, area.Width(), area.Height());
  }
  Pixels(HDC context, int width, int height) { read(context, width, height); }

  int width() const { return width_; }
  int height() const { return height_; }
  // With a width of 10, at(3, 4) is element 43. The vector checks only the whole index, so x must
  // stay below the width.
  COLORREF at(int x, int y) const { return colours_.at(y * width_ + x); }
  int count(COLORREF colour) const {
    return static_cast<int>(std::count(colours_.begin(), colours_.end(), colour));
  }
  bool operator==(const Pixels&) const = default;

private:
  void read(HDC context, int width, int height) {
    width_ = width;
    height_ = height;
    // The negative height puts the top row first, and 32-bit pixels leave no padding between rows,
    // so one pointer can run through them all.
    BITMAPINFO info{{sizeof(BITMAPINFOHEADER), width, -height, 1, 32, BI_RGB, 0, 0, 0, 0, 0}, {}};
    void* bits = nullptr;
    CBitmap copy;
    copy.Attach(::CreateDIBSection(context, &info, DIB_RGB_COLORS, &bits, nullptr, 0));
    CDC memory;
    memory.Attach(::CreateCompatibleDC(context));
    HGDIOBJ before = ::SelectObject(memory, copy);
    ::BitBlt(memory, 0, 0, width, height, context, 0, 0, SRCCOPY);
    const auto* pixel = static_cast<const RGBQUAD*>(bits);
    for (int i = 0; i < width * height; ++i, ++pixel)
      colours_.push_back(RGB(pixel->rgbRed, pixel->rgbGreen, pixel->rgbBlue));
    ::SelectObject(memory, before);
  }

  int width_ = 0, height_ = 0;
  std::vector<COLORREF> colours_;
};

}  // namespace kiv
