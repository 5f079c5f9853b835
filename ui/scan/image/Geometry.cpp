#include "ui/scan/image/Geometry.h"

#include <algorithm>
#include <cmath>

namespace kiv {
namespace {

constexpr double kInchesPerMetre = 0.02540014112318408;
constexpr double kPreviewDpi = 75;
constexpr LONG kLeast = 3;  // how small a dragged rectangle may become, and how near an edge is hit

int roundUp(double value) {
  return static_cast<int>(value + 0.5);
}

}  // namespace

Resolution Resolution::of(const BITMAPINFOHEADER& header) {
  auto dpi = [](LONG perMetre) { return perMetre > 0 ? perMetre * kInchesPerMetre : Resolution().x; };
  return {dpi(header.biXPelsPerMeter), dpi(header.biYPelsPerMeter)};
}

int DrawnLength(int pixels, double resolution) {
  const int dpi = static_cast<int>(resolution);
  if (dpi >= 1200) return static_cast<int>(pixels / (1200 / resolution * 55));
  const auto [factor, share] = dpi > 300   ? std::pair(5, 0.0925)
                               : dpi > 150 ? std::pair(10, 0.185)
                                           : std::pair(20, 0.37);
  return static_cast<int>(static_cast<double>(pixels) * factor / (resolution * share));
}

CRect MapCropToCanvas(const RECT& crop, const Resolution& resolution, const ScanInfo::Area& area,
                      CSize canvas) {
  const double x = canvas.cx / ((area.x + area.width) * resolution.x),
               y = canvas.cy / ((area.y + area.height) * resolution.y);
  constexpr int kMostWidth = 444, kMostHeight = 588;
  const int left = std::max(roundUp(crop.left * x), 0), top = std::max(roundUp(crop.top * y), 0);
  const int width =
      std::min({roundUp((crop.right - crop.left) * x), static_cast<int>(canvas.cx) - 1 - left, kMostWidth});
  const int height =
      std::min({roundUp((crop.bottom - crop.top) * y), static_cast<int>(canvas.cy) - 1 - top, kMostHeight});
  return {left, top, left + width, top + height};
}

CRect MapRegionToCanvas(const RECT& region, const ScanInfo::Area& area, CSize canvas) {
  const double x = canvas.cx / ((area.x + area.width) * kPreviewDpi),
               y = canvas.cy / ((area.y + area.height) * kPreviewDpi);
  const int left = std::max(roundUp(region.left * x), 0), top = std::max(roundUp(region.top * y), 0);
  return {left, top,
          std::min(left + roundUp((region.right - region.left) * x), static_cast<int>(canvas.cx) - 1),
          std::min(top + roundUp((region.bottom - region.top) * y), static_cast<int>(canvas.cy) - 1)};
}

ScanInfo::Area RegionInInches(const RECT& region) {
  constexpr float kInch = 0.013333334F;
  return {static_cast<float>(region.left) * kInch, static_cast<float>(region.top) * kInch,
          static_cast<float>(region.right - region.left) * kInch,
          static_cast<float>(region.bottom - region.top) * kInch};
}

ScanInfo::Area RectInInches(const RECT& rect, CSize canvas) {
  const float x = kPage.width / static_cast<float>(canvas.cx),
              y = kPage.height / static_cast<float>(canvas.cy);
  return {static_cast<float>(rect.left) * x, static_cast<float>(rect.top) * y,
          static_cast<float>(rect.right - rect.left + 1) * x,
          static_cast<float>(rect.bottom - rect.top + 1) * y};
}

float RoundToTenth(float value) {
  return std::round(value * 10) / 10;
}

CString TextOfInches(float value) {
  const float rounded = RoundToTenth(value);
  CString text = "0";
  if (rounded != 0) text.Format("%0.1f", static_cast<double>(rounded));
  return text;
}

Hit HitTest(const RECT& rect, POINT pointer) {
  auto isNear = [](LONG one, LONG other) { return std::abs(one - other) <= kLeast; };
  const bool left = isNear(pointer.x, rect.left), right = isNear(pointer.x, rect.right),
             top = isNear(pointer.y, rect.top), bottom = isNear(pointer.y, rect.bottom);
  CRect inside = rect;
  inside.DeflateRect(kLeast, kLeast);
  if (inside.PtInRect(pointer)) return Hit::kInside;
  if (top && left) return Hit::kTopLeft;
  if (bottom && right) return Hit::kBottomRight;
  if (bottom && left) return Hit::kBottomLeft;
  if (top && right) return Hit::kTopRight;
  return left ? Hit::kLeft : right ? Hit::kRight : top ? Hit::kTop : bottom ? Hit::kBottom : Hit::kOutside;
}

CPoint ClampToCanvas(POINT pointer, const RECT& canvas) {
  return {std::clamp(pointer.x, canvas.left, canvas.right - 1),
          std::clamp(pointer.y, canvas.top, canvas.bottom - 1)};
}

CRect DragRect(const RECT& rect, const Drag& drag, POINT pointer, const RECT& canvas) {
  CRect moved = rect;
  switch (drag.hit) {
    case Hit::kOutside:
      moved = CRect(drag.press, pointer);
      moved.NormalizeRect();
      break;
    case Hit::kInside: {
      moved.OffsetRect(pointer.x - drag.last.x, pointer.y - drag.last.y);
      // The frame lies at negative places, where no rectangle may be.
      const CRect ground(std::max(canvas.left, 0), std::max(canvas.top, 0), canvas.right - 1,
                         canvas.bottom - 1);
      moved.OffsetRect(std::min(ground.right - moved.right, 0), std::min(ground.bottom - moved.bottom, 0));
      moved.OffsetRect(std::max(ground.left - moved.left, 0), std::max(ground.top - moved.top, 0));
      break;
    }
    default: {
      const Hit hit = drag.hit;
      if (hit == Hit::kLeft || hit == Hit::kTopLeft || hit == Hit::kBottomLeft)
        moved.left = std::min(pointer.x, rect.right - kLeast);
      if (hit == Hit::kRight || hit == Hit::kTopRight || hit == Hit::kBottomRight)
        moved.right = std::max(pointer.x, rect.left + kLeast);
      if (hit == Hit::kTop || hit == Hit::kTopLeft || hit == Hit::kTopRight)
        moved.top = std::min(pointer.y, rect.bottom - kLeast);
      if (hit == Hit::kBottom || hit == Hit::kBottomLeft || hit == Hit::kBottomRight)
        moved.bottom = std::max(pointer.y, rect.top + kLeast);
    }
  }
  for (LONG* edge : {&moved.left, &moved.top, &moved.right, &moved.bottom}) *edge = std::max(*edge, 0);
  return moved;
}

}  // namespace kiv
