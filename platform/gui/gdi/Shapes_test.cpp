/*
 * Draws lines, shapes and fills on small canvases and compares them with pictures in letters, one
 * for each pixel: a dot for white, # for black, r, g and b for colours. The cases pin down which
 * pixels belong to a line, how dashes carry on, what a pen makes of figures without length, and
 * how brushes, focus frames and extreme coordinates behave. Most build a canvas, select pens or
 * brushes, draw, and then look at the whole picture.
 */
#include <gmock/gmock.h>

#include <functional>

#include "platform/gui/gdi/Canvas.h"
#include "platform/include/winuser.h"

namespace platform::gdi {
namespace {

TEST(Shapes, LinesLeaveTheirLastPointToTheNext) {
  Canvas canvas({8, 4});
  SelectObject(canvas, CreatePen(PS_SOLID, 0, kRed));
  MoveToEx(canvas, 1, 0, nullptr);
  // This line paints x 1 to 5 and leaves 6 to the next, which paints rows 0 to 2. Pixel (6, 3)
  // stays white although the position ends there.
  LineTo(canvas, 6, 0);
  LineTo(canvas, 6, 3);
  EXPECT_EQ(canvas.drawn(),
            ".rrrrrr.\n"
            "......r.\n"
            "......r.\n"
            "........\n");
  POINT before;
  MoveToEx(canvas, 0, 0, &before);
  EXPECT_EQ(before.x, 6);
  EXPECT_EQ(before.y, 3);
}

TEST(Shapes, DashesRunOnFromLineToLineAndGapsHaveTheBackground) {
  Canvas canvas({12, 2});
  SelectObject(canvas, CreatePen(PS_DOT, 1, 0));
  SetBkColor(canvas, kGreen);
  // Dots are three pixels on and three off. The first line ends after two pixels of the gap, and
  // the second begins with the third one, at x 5.
  LineTo(canvas, 5, 0);
  LineTo(canvas, 12, 0);
  SetBkMode(canvas, TRANSPARENT);
  // Moving sets the dashes back, so the second row starts with a full dot again.
  MoveToEx(canvas, 0, 1, nullptr);
  LineTo(canvas, 12, 1);
  EXPECT_EQ(canvas.drawn(),
            "###ggg###ggg\n"
            "###...###...\n");
}

TEST(Shapes, RectanglesHaveLineAndInside) {
  Canvas canvas({9, 5});
  SelectObject(canvas, CreateSolidBrush(kGreen));
  Rectangle(canvas, 0, 0, 4, 4);
  SelectObject(canvas, GetStockObject(NULL_PEN));  // its line is missing on the right and below
  Rectangle(canvas, 5, 0, 9, 4);
  EXPECT_EQ(canvas.drawn(),
            "####.ggg.\n"
            "#gg#.ggg.\n"
            "#gg#.ggg.\n"
            "####.....\n"
            ".........\n");
}

TEST(Shapes, WideLinesReachToBothSides) {
  Canvas canvas({10, 5});
  SelectObject(canvas, CreatePen(PS_DASH, 3, 0));  // dashes are for thin pens
  // Both ends lie far outside the picture, so that their round shape does not show. A width of 3
  // round row 2 covers rows 1 to 3.
  MoveToEx(canvas, -20, 2, nullptr);
  LineTo(canvas, 40, 2);
  EXPECT_EQ(canvas.drawn(), "..........\n##########\n##########\n##########\n..........\n");
}

// What has no length has the pen's own shape.
TEST(Shapes, ADotIsAsWideAsItsPen) {
  const POINT dot[] = {{3, 3}, {3, 3}, {3, 3}};
  // The rectangle and the ellipse cover one pixel, from 3 to 4. Their outline therefore has its
  // corners in the same place and no length, like the other figures.
  const std::pair<const char*, std::function<void(HDC)>> kFigures[] = {
      {"line", [](HDC to) { MoveToEx(to, 3, 3, nullptr), LineTo(to, 3, 3); }},
      {"lines", [&](HDC to) { Polyline(to, dot, 3); }},
      {"polygon", [&](HDC to) { Polygon(to, dot, 3); }},
      {"rectangle", [](HDC to) { Rectangle(to, 3, 3, 4, 4); }},
      {"ellipse", [](HDC to) { Ellipse(to, 3, 3, 4, 4); }}};
  const LOGBRUSH black{BS_SOLID, 0, 0};
  const DWORD dashes[] = {9, 9};
  const std::string round = ".......\n..###..\n.#####.\n.#####.\n.#####.\n..###..\n.......\n",
                    square = ".......\n.#####.\n.#####.\n.#####.\n.#####.\n.#####.\n.......\n";
  // A pen of 5 round pixel 3 reaches from 1 to 5. Flat ends add nothing to a line that has a
  // length, but here they too must give the whole square.
  const std::pair<HPEN, std::string> kPens[] = {
      {CreatePen(PS_SOLID, 5, 0), round},
      {ExtCreatePen(PS_GEOMETRIC | PS_JOIN_MITER | PS_ENDCAP_FLAT, 5, &black, 0, nullptr), square},
      {ExtCreatePen(PS_GEOMETRIC | PS_USERSTYLE | PS_ENDCAP_SQUARE, 5, &black, 2, dashes), square}};
  for (const auto& [pen, expected] : kPens)
    for (const auto& [figure, draw] : kFigures) {
      Canvas canvas({7, 7});
      SelectObject(canvas, pen);
      draw(canvas);
      EXPECT_EQ(canvas.drawn(), expected) << figure;
    }
}

TEST(Shapes, EdgesAreOnePixelWide) {
  Canvas canvas({11, 5});
  const RECT frame{0, 0, 5, 4}, focus{6, 0, 11, 4};
  FrameRect(canvas, &frame, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
  // The frame has those edge pixels whose x and y add up to an odd number: (7, 0) and (9, 0)
  // above, (6, 1) and (10, 1) at the sides, none in row 2.
  DrawFocusRect(canvas, &focus);
  EXPECT_EQ(canvas.drawn(),
            "#####..#.#.\n"
            "#...#.#...#\n"
            "#...#......\n"
            "#####.#.#.#\n"
            "...........\n");
  // The frame inverts what it covers, so a second one restores the picture and the ink ends at 5,
  // the right border of FrameRect.
  DrawFocusRect(canvas, &focus);
  EXPECT_EQ(canvas.ink().right, 5) << "drawn twice it is gone";
}

TEST(Shapes, FocusStandsAsTheWindowCountsWhereverItIsDrawn) {
  // Off the screen first, with the window's coordinates, then copied: the same pixels as drawn at once.
  Canvas direct({12, 6}), copied({12, 6});
  const RECT area{3, 1, 10, 5};
  DrawFocusRect(direct, &area);
  HDC memory = CreateCompatibleDC(copied);
  HBITMAP bitmap = CreateCompatibleBitmap(copied, 9, 5);
  SelectObject(memory, bitmap);
  // Now the window's (3, 1) is the bitmap's upper left pixel, and both copies and the frame can
  // use the window's coordinates.
  SetWindowOrgEx(memory, 3, 1, nullptr);
  // The background has to be there before the frame, which inverts it.
  BitBlt(memory, 3, 1, 9, 5, copied, 3, 1, SRCCOPY);
  DrawFocusRect(memory, &area);
  BitBlt(copied, 3, 1, 9, 5, memory, 3, 1, SRCCOPY);
  EXPECT_EQ(copied.drawn(), direct.drawn());
  // The context goes first, because a bitmap cannot be deleted while it is selected.
  DeleteDC(memory);
  DeleteObject(bitmap);
}

TEST(Shapes, BrushesFill) {
  Canvas canvas({12, 4});
  const WORD bits[] = {0x0080, 0x0040, 0x0080, 0x0040,
                       0x0080, 0x0040, 0x0080, 0x0040};  // 1 in the upper left corner
  HBITMAP pattern = CreateBitmap(2, 2, 1, 1, bits);
  HBRUSH brush = CreatePatternBrush(pattern);
  // The brush must go on working without the bitmap that it was made from.
  DeleteObject(pattern);
  SetTextColor(canvas, kRed);
  SetBkColor(canvas, kBlue);
  // Pixel (1, 2) now gets the pattern's upper left corner. Its 1 shows the background colour,
  // blue, and zeros show the text colour, red.
  SetBrushOrgEx(canvas, 1, 0, nullptr);
  const RECT left{1, 1, 5, 3}, right{6, 0, 8, 4}, none{10, 3, 9, 1};
  FillRect(canvas, &left, brush);
  // A system colour may stand in place of a brush as its index plus one, which keeps index 0 apart
  // from a null handle.
  FillRect(canvas, &right, reinterpret_cast<HBRUSH>(ULONG_PTR{COLOR_WINDOWTEXT + 1}));
  // Right lies before left and bottom above top, so nothing is filled.
  FillRect(canvas, &none, brush);
  SelectObject(canvas, GetStockObject(NULL_BRUSH));
  PatBlt(canvas, 9, 0, 3, 2, PATCOPY);
  // A negative width goes to the left: from 12 it covers columns 10 and 11.
  PatBlt(canvas, 12, 2, -2, 2, BLACKNESS);
  EXPECT_EQ(canvas.drawn(),
            "......##....\n"
            ".rbrb.##....\n"
            ".brbr.##..##\n"
            "......##..##\n");
  DeleteObject(brush);
}

TEST(Shapes, AbsurdPlacesAreNoTrouble) {
  Canvas canvas({4, 2});
  const RECT all{INT_MIN, INT_MIN, INT_MAX, INT_MAX};
  // Subtracting such an origin from the corners goes beyond 32 bits.
  SetWindowOrgEx(canvas, INT_MIN, INT_MAX, nullptr);
  FrameRect(canvas, &all, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
  PatBlt(canvas, INT_MAX, INT_MAX, INT_MAX, INT_MIN, BLACKNESS);
  SetWindowOrgEx(canvas, 0, 0, nullptr);
  // This fill covers the whole picture, so the calls above only have to come back.
  FillRect(canvas, &all, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
  EXPECT_EQ(canvas.drawn(), "####\n####\n");
}

}  // namespace
}  // namespace platform::gdi
