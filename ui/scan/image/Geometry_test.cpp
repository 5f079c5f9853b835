#include "ui/scan/image/Geometry.h"

#include <gmock/gmock.h>

namespace kiv {
namespace {

// The sizes of the program's windows.
constexpr CSize kPageSize{389, 570}, kCanvasSize{458, 595};
constexpr CRect kCanvas{-2, -2, 456, 593};
constexpr CRect kCrop{108, 429, 216, 536};
constexpr double kDpi = 2953 * 0.02540014112318408;  // what the header makes of 75

MATCHER_P4(IsArea, x, y, width, height, "") {
  return TextOfInches(arg.x) == x && TextOfInches(arg.y) == y && TextOfInches(arg.width) == width &&
         TextOfInches(arg.height) == height;
}

TEST(ScanGeometry, DrawsPagesOfAllCommonResolutionsInTheSameSize) {
  const struct {
    int dpi, width;
  } kPages[] = {{75, 459},  {100, 458}, {150, 459},  {200, 459},
                {300, 459}, {600, 459}, {1200, 185}, {2400, 741}};
  for (auto [dpi, width] : kPages)
    EXPECT_EQ(DrawnLength(static_cast<int>(8.5 * dpi + 0.5) - 1, dpi), width) << dpi;

  BITMAPINFOHEADER header{};
  EXPECT_EQ(Resolution::of(header).y, 75);
  header.biXPelsPerMeter = 11811;
  EXPECT_NEAR(Resolution::of(header).x, 300, 0.01);
}

TEST(ScanGeometry, TakesACropToTheCanvasAndOnToTheGlass) {
  const CSize canvas = canvasOf(kPageSize);
  EXPECT_EQ(MapCropToCanvas(CRect(150, 600, 300, 750), {kDpi, kDpi}, kPage, canvas), kCrop);
  EXPECT_THAT(RectInInches(kCrop, kCanvasSize), IsArea("2.0", "7.9", "2.0", "2.0"));
  EXPECT_THAT(RectInInches(CRect(0, 0, 1, 1), kCanvasSize), IsArea("0", "0", "0", "0"));
  EXPECT_EQ(MapCropToCanvas(CRect(0, 0, 638, 825), {kDpi, kDpi}, kPage, canvas), CRect(0, 0, 444, 588));
}

TEST(ScanGeometry, TakesRegionsToTheCanvasAndToTheGlass) {
  const CRect kRegion(375, 75, 525, 225);
  EXPECT_EQ(MapRegionToCanvas(kRegion, kPage, canvasOf(kPageSize)), CRect(270, 54, 378, 161));
  EXPECT_THAT(RegionInInches(kRegion), IsArea("5.0", "1.0", "2.0", "2.0"));
}

TEST(ScanGeometry, FindsWhatThePointerDrags) {
  const struct {
    CPoint pointer;
    Hit hit;
  } kCases[] = {{{216, 536}, Hit::kBottomRight}, {{105, 426}, Hit::kTopLeft}, {{213, 430}, Hit::kTopRight},
                {{110, 539}, Hit::kBottomLeft},  {{108, 20}, Hit::kLeft},     {{219, 20}, Hit::kRight},
                {{5, 432}, Hit::kTop},           {{5, 536}, Hit::kBottom},    {{111, 432}, Hit::kInside},
                {{212, 532}, Hit::kInside},      {{213, 480}, Hit::kRight},   {{5, 5}, Hit::kOutside}};
  for (const auto& [pointer, hit] : kCases)
    EXPECT_EQ(HitTest(kCrop, pointer), hit) << pointer.x << ' ' << pointer.y;
}

TEST(ScanGeometry, DragsEdgesCornersAndTheWholeRectangle) {
  const struct {
    Hit hit;
    CPoint last, pointer;
    CRect dragged;
  } kCases[] = {
      {Hit::kBottomRight, {217, 537}, {300, 500}, {108, 429, 300, 500}},
      {Hit::kLeft, {108, 480}, {400, 480}, {213, 429, 216, 536}},
      {Hit::kTopRight, {216, 429}, {50, 560}, {108, 533, 111, 536}},
      {Hit::kInside, {50, 480}, {-2, 480}, {56, 429, 164, 536}},
      {Hit::kInside, {250, 480}, {50, 480}, {0, 429, 108, 536}},
      {Hit::kInside, {150, 480}, {455, 592}, {347, 485, 455, 592}},
      {Hit::kOutside, {300, 300}, {-2, 200}, {0, 200, 300, 300}},
  };
  for (const auto& [hit, last, pointer, dragged] : kCases)
    EXPECT_EQ(DragRect(kCrop, {hit, {300, 300}, last}, pointer, kCanvas), dragged)
        << static_cast<int>(hit) << ' ' << pointer.x;
  EXPECT_EQ(ClampToCanvas({-40, 700}, kCanvas), CPoint(-2, 592));
}

}  // namespace
}  // namespace kiv
