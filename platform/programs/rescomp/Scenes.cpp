/*
 * Paints pictures as flat layers of polygons, ellipses and rectangles from back to front, so the
 * order of the calls decides what covers what. Objects are mostly placed in hundredths, which a
 * Sketch maps onto the rectangle at hand, while frames, thin lines and round corners are reckoned
 * in whole pixels. The pictures nest: banner and head call printer, which, like scanner and skin,
 * has photo fill a smaller rectangle. Some colours come from the numbers of the drawing's order,
 * with a fallback for those the script leaves out.
 */
#include "platform/programs/rescomp/Scenes.h"

#include <algorithm>
#include <cmath>

#include "platform/programs/rescomp/Sketch.h"

namespace rescomp {
namespace {

constexpr Colour kSky = 0x99CCFF, kSun = 0xFFCC00, kHill = 0x339933, kNearHill = 0x2E7D32, kNavy = 0x0A246A,
                 kPaperEdge = 0x999999;

Rect inside(const Rect& rect, int by) {
  return {rect.left + by, rect.top + by, rect.right - by, rect.bottom - by};
}

/// From dark to light blue, by hundredths. The few colours of pictures stand side by side in changing shares.
Colour blended(Point at, int part) {
  constexpr Colour kBlues[] = {kNavy, 0x3A6EA5, 0x5A8AD0};
  constexpr int kOrder[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
  // Doubled because three blues have two steps between them: the hundreds choose the step, the
  // rest is the share of the next blue. A part above 100 would index past kBlues.
  const int place = 2 * part;
  // Compares that share with the pixel's rank, 0 to 15, in a tile of 4 by 4. For part 30, place is
  // 60, and 960 exceeds 100 * rank + 50 for ranks 0 to 9, so 10 of 16 pixels take the next blue.
  const bool isNext = place % 100 * 16 > 100 * kOrder[at.y % 4][at.x % 4] + 50;
  return kBlues[place / 100 + isNext];
}

}  // namespace

void photo(Drawing& drawing, const Rect& area) {
  drawing.fill(area, kSky);
  Sketch sketch(drawing, area);
  const Point sun = sketch.at(Point{75, 27});
  // Taken from the shorter side, so that the sun stays round in an oblong area; at least 1, so
  // that it never shrinks to nothing.
  const int radius = std::max(1, std::min(area.width(), area.height()) / 7);
  Path round;
  round.addEllipse(Path::around({sun.x - radius, sun.y - radius, sun.x + radius, sun.y + radius}));
  drawing.fill(round, kSun);
  auto hill = [&](std::vector<Point> points, Colour colour) {
    for (Point& point : points) point = sketch.at(point);
    drawing.fill(Drawing::polygon(points), colour);
  };
  // The far hill goes first, since the near one overlaps its foot.
  hill({{0, 62}, {28, 30}, {62, 88}, {62, 100}, {0, 100}}, kHill);
  hill({{22, 100}, {70, 52}, {100, 80}, {100, 100}}, kNearHill);
}

void printer(Drawing& drawing, const Rect& area) {
  Sketch sketch(drawing, area);
  sketch.ellipse({2, 80, 98, 99}, 0xB0B0B0);  // its shadow
  sketch.polygon({{31, 2}, {77, 2}, {77, 36}, {31, 36}}, 0xE8E8E8, kPaperEdge);
  sketch.polygon({{25, 6}, {71, 6}, {71, 36}, {25, 36}}, kWhite, kPaperEdge);

  // Starts at 32, above the lower edge of both sheets at 36, and so hides where they end.
  sketch.polygon({{16, 32}, {84, 32}, {94, 46}, {6, 46}}, 0xE8E8E8, kDark);  // the scanner's lid
  sketch.polygon({{6, 46}, {94, 46}, {94, 58}, {6, 58}}, kNavy, kDark);      // the panel
  sketch.fill({40, 49, 60, 55}, 0xCCFF99);
  for (int light : {12, 18, 24}) sketch.fill({light, 50, light + 4, 54}, light == 12 ? 0x66FF66 : 0x5A8AD0);
  for (int key : {68, 75, 82}) sketch.ellipse({key, 49, key + 5, 55}, kFace);
  sketch.polygon({{6, 58}, {94, 58}, {94, 84}, {6, 84}}, 0xC8C8C8, kDark);

  sketch.fill({20, 65, 80, 72}, kBlack);  // where the paper comes out
  // Starts within the dark slot, which ends at 72, so that the sheet seems to come out of it.
  sketch.polygon({{23, 70}, {77, 70}, {77, 97}, {23, 97}}, kWhite, kPaperEdge);
  photo(drawing, sketch.at(Rect{27, 72, 73, 93}));
}

void printer(Drawing& drawing) {
  printer(drawing, drawing.area());
}

void banner(Drawing& drawing) {
  const Rect area = drawing.area();
  drawing.fill(area, static_cast<Colour>(drawing.order.number(0, 0x336699)));
  // The height follows from the width alone: 120 pixels across give a margin of 10 and a printer
  // of 100 by 108. With 20 left below it, such a banner must be 128 high to show all of it.
  const int margin = area.width() / 12, width = area.width() - 2 * margin, height = width * 13 / 12;
  const int foot = area.bottom - 2 * margin;
  printer(drawing, {margin, foot - height, margin + width, foot});
}

void phone(Drawing& drawing, const Rect& area) {
  Sketch sketch(drawing, area);
  sketch.polygon({{34, 36}, {66, 36}, {92, 92}, {8, 92}}, 0x5A8AD0, kNavy);
  sketch.ellipse({32, 48, 68, 82}, kNavy);  // the dial
  sketch.ellipse({35, 51, 65, 79}, kWhite);
  sketch.ellipse({44, 59, 56, 71}, kNavy);
  sketch.polygon(
      {{2, 24}, {16, 9}, {84, 9}, {98, 24}, {98, 40}, {74, 40}, {70, 26}, {30, 26}, {26, 40}, {2, 40}},
      0x336699, kNavy);  // the receiver
}

void phone(Drawing& drawing) {
  phone(drawing, drawing.area());
}

void head(Drawing& drawing) {
  constexpr int kCorner = 8;
  const Rect area = drawing.area();
  // Where a column begins, by its distance from the nearer edge.
  auto top = [](int distance) {
    // Measured from the middle of the column, hence the half. The columns from the edge inwards
    // begin at rows 5, 3, 2, 1, 1 and then 0.
    const double across = kCorner - distance - 0.5;
    return distance < kCorner
               ? static_cast<int>(std::lround(kCorner - std::sqrt(kCorner * kCorner - across * across)))
               : 0;
  };
  for (int x = 0; x < area.right; ++x) {
    const int distance = std::min(x, area.right - 1 - x);
    drawing.fill({x, top(distance), x + 1, area.bottom}, kBlack);
    // The outermost columns stay black as side lines. This also keeps top from being asked for
    // distance -1, where the root would be of a negative number.
    if (!distance) continue;
    // Leaves black down to where the column further out begins, so that the line has no gaps on
    // the curve: column 1 begins at row 3, column 0 at row 5, so rows 3 and 4 stay black. No line
    // is left at the bottom.
    for (int y = std::max(top(distance) + 1, top(distance - 1)); y < area.bottom; ++y)
      drawing.fill({x, y, x + 1, y + 1}, blended({x, y}, 100 * x / area.right));
  }
  // A square with 3 pixels free above and below, set to begin behind the round corner.
  const int height = area.height() - 6;
  printer(drawing, {kCorner + 2, 3, kCorner + 2 + height, 3 + height});
}

void scanner(Drawing& drawing) {
  Sketch sketch(drawing, drawing.area());
  sketch.polygon({{14, 6}, {86, 6}, {94, 44}, {6, 44}}, 0xE8E8E8, kDark);   // the lid
  sketch.polygon({{6, 44}, {94, 44}, {98, 76}, {2, 76}}, 0xC8C8C8, kDark);  // the glass
  sketch.polygon({{12, 47}, {88, 47}, {91, 73}, {9, 73}}, 0x9FC8E8, kDark);
  photo(drawing, sketch.at(Rect{26, 51, 62, 70}));
  sketch.polygon({{2, 76}, {98, 76}, {98, 94}, {2, 94}}, kNavy, kDark);  // the panel
  for (int light : {10, 20}) sketch.fill({light, 82, light + 6, 88}, light == 10 ? 0x66FF66 : 0x5A8AD0);
}

void balloon(Drawing& drawing) {
  constexpr int kTail = 14, kCorner = 10;
  // What is black, and then what is left of it when a line of one pixel remains.
  auto cover = [&](int by, const std::vector<Point>& tail, Colour colour) {
    const Rect body = inside({kTail, 0, drawing.area().right, drawing.area().bottom}, by);
    Path path;
    // The radius shrinks with the inset, from 10 to 9 pixels, so that the line keeps its width
    // around the corners. Paths count in sixteenths of a pixel.
    path.addRoundedRect(Path::around(body), {16 * (kCorner - by), 16 * (kCorner - by)});
    drawing.fill(path, colour);
    drawing.fill(Drawing::polygon(tail), colour);
  };
  cover(0, {{0, 8}, {kTail + 1, 8}, {kTail + 1, 23}}, kBlack);
  // This tail reaches to column 16, over the black line that the body has at column 14, so that
  // balloon and tip become one surface.
  cover(1, {{3, 9}, {kTail + 2, 9}, {kTail + 2, 22}}, static_cast<Colour>(drawing.order.number(0, 0xFFFFE1)));
}

void skin(Drawing& drawing) {
  const Order& order = drawing.order;
  const auto title = static_cast<Colour>(order.number(0, kNavy)),
             ground = static_cast<Colour>(order.number(1, kFace)),
             ink = static_cast<Colour>(order.number(2, 0x3A6EA5));
  const Rect area = drawing.area();
  drawing.fill(area, ground);
  drawing.ring(area, kLight, kDark);
  drawing.ring(inside(area, 1), kWhite, kShadow);
  const int bar = area.height() / 5;
  // The two rings take 2 pixels on each side; a third stays free as ground.
  const Rect caption{3, 3, area.right - 3, 3 + bar};
  drawing.fill(caption, title);
  drawing.caption(caption, kWhite);

  const int gap = area.height() / 12;
  const Rect body{3 + gap, caption.bottom + gap, area.right - 3 - gap, area.bottom - 3 - gap};
  // A square as wide as the body is high, so the window must be clearly wider than high to leave
  // room for the text and the field.
  const Rect device{body.left, body.top, body.left + body.height(), body.bottom};
  Sketch sketch(drawing, device);
  sketch.polygon({{26, 4}, {74, 4}, {74, 40}, {26, 40}}, kWhite, kPaperEdge);
  sketch.polygon({{6, 38}, {94, 38}, {94, 74}, {6, 74}}, title, kDark);
  sketch.polygon({{20, 60}, {80, 60}, {80, 96}, {20, 96}}, kWhite, kPaperEdge);
  photo(drawing, sketch.at(Rect{26, 66, 74, 90}));

  // How far the document is: a sentence, and blocks in a sunken field.
  const int left = device.right + gap, line = std::max(2, body.height() / 14);
  // The second line of the sentence is shorter by a fifth of the body's width.
  for (int i : {0, 1})
    drawing.fill({left, body.top + (1 + 3 * i) * line, body.right - i * body.width() / 5,
                  body.top + (2 + 3 * i) * line},
                 title);
  const Rect field{left, body.bottom - 5 * line, body.right, body.bottom - line};
  drawing.fill(field, kWhite);
  drawing.ring(field, kShadow, kWhite);
  const int block = std::max(3, field.height() / 2);
  // Only whole blocks that end before two thirds of the field are drawn, so it looks partly done.
  // With a block of 10 they begin every 12 pixels.
  for (int x = field.left + 2; x + block < field.left + field.width() * 2 / 3; x += block + 2)
    drawing.fill({x, field.top + 2, x + block, field.bottom - 2}, ink);
}

void question(Drawing& drawing) {
  const Rect area = drawing.area();
  // Two pixels less than the shorter side leave a margin for the outline: in 16 by 16, a disc of
  // 14 begins at 1.
  const int side = std::min(area.width(), area.height()) - 2;
  const Point corner{(area.width() - side) / 2, (area.height() - side) / 2};
  Path disc;
  disc.addEllipse(Path::around({corner.x, corner.y, corner.x + side, corner.y + side}));
  drawing.fill(disc, 0x3A6EA5);
  drawing.fill(disc.stroked({}), kNavy);
  drawing.write(u"?", area, kWhite, area);
}

void globe(Drawing& drawing) {
  const Rect area{1, 0, drawing.area().right, drawing.area().bottom};
  // Ends one pixel, 16 units, before the right and bottom edges, to leave room there for the
  // stroke along the path.
  auto ellipse = [](const Rect& rect) {
    Path path;
    path.addEllipse({16 * rect.left, 16 * rect.top, 16 * rect.right - 16, 16 * rect.bottom - 16});
    return path;
  };
  const Path whole = ellipse(area);
  drawing.fill(whole, kSky);
  const int quarter = area.width() / 4, middle = area.height() / 2;
  // Half as wide as the globe and just as high, so one ellipse gives two meridians.
  const Path meridians = ellipse({area.left + quarter, area.top, area.right - quarter, area.bottom});
  drawing.fill(meridians.stroked({}), 0x336699);
  drawing.fill({area.left + 1, middle, area.right - 1, middle + 1}, 0x336699);
  // Comes last, to cover the ends of the meridians and the equator.
  drawing.fill(whole.stroked({}), kNavy);
}

}  // namespace rescomp
