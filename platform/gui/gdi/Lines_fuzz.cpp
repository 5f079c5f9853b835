/*
 * Reads the fuzzer's bytes as one pen followed by figures, and draws them on a small bitmap until
 * the bytes run out. The canvas is made once and kept between inputs, while the pen is selected,
 * used and deleted within one.
 */
#include <algorithm>
#include <cstring>
#include <vector>

#include "platform/include/wingdi.h"

// Any pen draws any figure: small ones, of which rounding leaves next to nothing, more often than others.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  // Gives 0 once the bytes are used up, so a figure begun with too few of them is still completed.
  const auto take = [&] { return size > 0 ? --size, *bytes++ : uint8_t{0}; };
  static const HDC canvas = [] {
    const HDC made = CreateCompatibleDC(nullptr);
    const BITMAPINFO info{{sizeof(BITMAPINFOHEADER), 64, 64, 1, 32, BI_RGB, 0, 0, 0, 0, 0}, {}};
    void* bits;
    SelectObject(made, CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0));
    return made;
  }();
  const LOGBRUSH ink{BS_SOLID, RGB(0, 0, 255), 0};
  const DWORD style = take() % 9u, ends = take() % 3u, corners = take() % 3u, width = take();
  // Other styles must come with no lengths; a user style gets 1 to 16 of them.
  std::vector<DWORD> lengths(style == PS_USERSTYLE ? 1 + take() % 16u : 0);
  for (DWORD& length : lengths) length = take();
  const HPEN pen =
      take() % 4 == 0 ? CreatePen(static_cast<int>(style), static_cast<int>(width), ink.lbColor)
                      : ExtCreatePen(PS_GEOMETRIC | style | ends * PS_ENDCAP_SQUARE | corners * PS_JOIN_BEVEL,
                                     width, &ink, static_cast<DWORD>(lengths.size()), lengths.data());
  // Some combinations are refused, and then there is nothing to draw with.
  if (!pen) return 0;
  const HGDIOBJ before = SelectObject(canvas, pen);
  while (size > 0) {
    const int figure = take() % 7, scale = take() % 8 == 0 ? 1000 : 1;
    std::vector<POINT> points(1 + take() % 8u);
    // From -4 to 11, or -4000 to 11000 when scaled, so figures also lie partly or far outside the
    // 64 by 64 pixels. Braces fix the order: x is read before y.
    for (POINT& point : points) point = {(take() % 16 - 4) * scale, (take() % 16 - 4) * scale};
    const auto count = static_cast<int>(points.size());
    const auto [left, top] = points.front();
    const auto [right, bottom] = points.back();
    switch (figure) {
      case 0:
        MoveToEx(canvas, left, top, nullptr);
        LineTo(canvas, right, bottom);
        break;
      case 1:
        Polyline(canvas, points.data(), count);
        break;
      case 2:
        Polygon(canvas, points.data(), count);
        break;
      case 3:
        Rectangle(canvas, left, top, right, bottom);
        break;
      case 4:
        Ellipse(canvas, left, top, right, bottom);
        break;
      default:
        // Figures 5 and 6 are paths, and 5 closes its own. The count of points runs from 1 to 8,
        // so it is often no multiple of three.
        BeginPath(canvas);
        PolyBezierTo(canvas, points.data(), static_cast<DWORD>(count));
        if (figure == 5) CloseFigure(canvas);
        EndPath(canvas);
        StrokeAndFillPath(canvas);
    }
  }
  // Selecting the old pen returns the one used here, which is then out of the context and can be
  // deleted.
  DeleteObject(SelectObject(canvas, before));
  return 0;
}
