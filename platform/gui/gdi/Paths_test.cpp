/*
 * Draws small pictures through paths and compares them as text, one character a pixel and one line
 * a row. The tests cover which pixels a path includes, the order of calls it demands, how figures
 * and clip regions combine, and where curves end.
 */
#include <gmock/gmock.h>

#include "platform/gui/gdi/Canvas.h"

namespace platform::gdi {
namespace {

// Runs down the left side first. Every rectangle thus turns the same way, which the test of the
// fill modes needs.
void addRectangle(HDC canvas, int left, int top, int right, int bottom) {
  MoveToEx(canvas, left, top, nullptr);
  const POINT others[] = {{left, bottom}, {right, bottom}, {right, top}};
  PolylineTo(canvas, others, 3);
  CloseFigure(canvas);
}

// Printers' journals have their clip rectangles so.
TEST(Paths, ARectangleCoversExactlyItsPixels) {
  Canvas canvas({8, 4});
  SelectObject(canvas, GetStockObject(BLACK_BRUSH));
  for (bool isClip : {false, true}) {
    // In the second round the origin of -4 moves everything 4 pixels to the right: 1 to 3 becomes
    // 5 to 7, beside the square of the first round.
    SetWindowOrgEx(canvas, isClip ? -4 : 0, 0, nullptr);
    BeginPath(canvas);
    addRectangle(canvas, 1, 1, 3, 3);
    EndPath(canvas);
    if (isClip) {
      EXPECT_TRUE(SelectClipPath(canvas, RGN_COPY));
      PatBlt(canvas, 0, 0, 4, 4, PATCOPY);
    } else {
      EXPECT_TRUE(FillPath(canvas));
    }
  }
  EXPECT_EQ(canvas.drawn(), "........\n.##..##.\n.##..##.\n........\n");
}

TEST(Paths, CollectInsteadOfDrawingAndAreUsedUp) {
  Canvas canvas({7, 3});
  // Without BeginPath there is nothing to end.
  EXPECT_FALSE(EndPath(canvas));
  BeginPath(canvas);
  Rectangle(canvas, 0, 0, 6, 2);
  EXPECT_FALSE(FillPath(canvas));  // still open
  EXPECT_EQ(canvas.ink(), raster::Rect());
  EndPath(canvas);
  SelectObject(canvas, CreateSolidBrush(kGreen));
  EXPECT_TRUE(StrokeAndFillPath(canvas));
  EXPECT_FALSE(StrokePath(canvas));
  // The outline runs through column 6 and row 2 themselves, so it takes 7 × 3 pixels.
  EXPECT_EQ(canvas.drawn(), "#######\n#ggggg#\n#######\n");
}

TEST(Paths, FillModeDecidesWhereOutlinesCross) {
  for (auto [mode, middle] : {std::pair{ALTERNATE, '.'}, std::pair{WINDING, '#'}}) {
    Canvas canvas({5, 5});
    SelectObject(canvas, GetStockObject(BLACK_BRUSH));
    SetPolyFillMode(canvas, mode);
    BeginPath(canvas);
    addRectangle(canvas, 0, 0, 5, 5);
    addRectangle(canvas, 2, 2, 3, 3);
    EndPath(canvas);
    FillPath(canvas);
    // A row is 5 characters and a line break, so this is row 2, column 2. Two outlines lie around
    // it: an even number leaves it out for ALTERNATE, while for WINDING the two turns add up.
    EXPECT_EQ(canvas.drawn()[2 * 6 + 2], middle);
  }
}

TEST(Paths, ClipRegionsCombine) {
  Canvas canvas({6, 1});
  SelectObject(canvas, GetStockObject(BLACK_BRUSH));
  // The clip region goes from ####.. by XOR to ##..##, and by DIFF to ##..#. in the end.
  for (auto [left, right, how] :
       {std::tuple{0, 4, RGN_COPY}, std::tuple{2, 6, RGN_XOR}, std::tuple{5, 6, RGN_DIFF}}) {
    BeginPath(canvas);
    addRectangle(canvas, left, 0, right, 1);
    EndPath(canvas);
    SelectClipPath(canvas, how);
  }
  PatBlt(canvas, 0, 0, 6, 1, PATCOPY);
  EXPECT_EQ(canvas.drawn(), "##..#.\n");
}

TEST(Paths, CurvesEndWhereTheyShould) {
  Canvas canvas({9, 5});
  const POINT curve[] = {{0, 4}, {4, -1}, {8, 4}};
  MoveToEx(canvas, 0, 4, nullptr);
  // A curve takes three points, so two are refused.
  EXPECT_FALSE(PolyBezierTo(canvas, curve, 2));
  EXPECT_TRUE(PolyBezierTo(canvas, curve, 3));
  POINT end;
  // The position before this move is where the curve ended.
  MoveToEx(canvas, 0, 0, &end);
  EXPECT_EQ(end.x, 8);
  EXPECT_EQ(end.y, 4);
  Canvas round({5, 5});
  SelectObject(round, GetStockObject(BLACK_BRUSH));
  Ellipse(round, 0, 0, 5, 5);
  EXPECT_EQ(round.drawn(), ".###.\n#####\n#####\n#####\n.###.\n");
}

}  // namespace
}  // namespace platform::gdi
