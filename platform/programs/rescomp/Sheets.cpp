/*
 * Paints pictures of printed sheets, and a few signs, into the Drawing it is given. Many functions
 * take settings by position from drawing.order, with a fallback for an absent number. drawSheet,
 * drawBinding and drawPaper paint paper and answer the rectangle left for print, which photo,
 * drawPrint or drawFields then fill. Later strokes cover earlier ones, so the order of the calls
 * is part of a picture. Nothing is kept between calls.
 */
#include "platform/programs/rescomp/Sheets.h"

#include <algorithm>

#include "platform/programs/rescomp/Scenes.h"
#include "platform/programs/rescomp/Sketch.h"

namespace rescomp {
namespace {

constexpr Colour kField = 0xCCE6FF, kPaleField = 0xE8F3FF, kInk = 0x336699, kLines = 0x999999,
                 kCream = 0xFFF8DC, kGap = 0xD4D0C8;
constexpr int kShade = 2;
constexpr Size kUpright{5, 7}, kLying{7, 5};

Rect inside(const Rect& rect, int by) {
  return {rect.left + by, rect.top + by, rect.right - by, rect.bottom - by};
}

/// The largest rectangle of those proportions, in the middle.
Rect fitted(const Rect& area, Size proportions) {
  // Tries the full width first, then the full height if that is too tall. For 5 to 7 in 32 by 32,
  // a width of 32 would need a height of 44, so the height becomes 32 and the width 32 * 5 / 7 =
  // 22. The proportions must not be 0, as they are divisors.
  int width = area.width(), height = width * proportions.height / proportions.width;
  if (height > area.height()) {
    height = area.height();
    width = height * proportions.width / proportions.height;
  }
  const Point corner{area.left + (area.width() - width) / 2, area.top + (area.height() - height) / 2};
  return {corner.x, corner.y, corner.x + width, corner.y + height};
}

/// With its shadow it takes the whole rectangle. Answers what can be printed on.
Rect drawSheet(Drawing& drawing, const Rect& place, Colour colour = kWhite) {
  // The sheet gives up kShade pixels at the right and below, where its shadow stays visible. A
  // place of 22 by 32 gives a sheet of 20 by 30 and, within the black line, 18 by 28 for print.
  const Rect sheet{place.left, place.top, place.right - kShade, place.bottom - kShade};
  drawing.fill(sheet + Point{kShade, kShade}, kShadow);
  drawing.fill(sheet, kBlack);
  drawing.fill(inside(sheet, 1), colour);
  return inside(sheet, 1);
}

Rect drawSheet(Drawing& drawing, Size proportions, Colour colour = kWhite) {
  return drawSheet(drawing, fitted(drawing.area(), proportions), colour);
}

Size turned(const Order& order, size_t number) {
  return order.number(number, 0) ? kLying : kUpright;
}

/// Grey ones, from the top on as far as there is room.
void drawText(Drawing& drawing, const Rect& area) {
  const int step = area.height() > 24 ? 4 : 2;
  for (int y = area.top, line = 0; y < area.bottom; y += step, ++line)
    drawing.fill({area.left, y, area.right - (line % 4 == 3 ? area.width() / 3 : 0), y + 1}, kLines);
}

std::u16string textOf(int number) {
  const std::string digits = std::to_string(number);
  return {digits.begin(), digits.end()};
}

/// Pages on a sheet, row by row.
void drawFields(Drawing& drawing, const Rect& sheet, int pages, bool isLying, bool hasBorders) {
  // Four pages make two by two; eight make four by two lying and two by four upright; another
  // count stands in one row or one column. There must be at least one page, because across and
  // down are divisors.
  const int across = pages == 4   ? 2
                     : pages == 8 ? (isLying ? 4 : 2)
                     : isLying    ? pages
                                  : 1,
            down = pages / across;
  const Rect area = inside(sheet, 2);
  const bool hasNumbers = area.width() / across >= 9 && area.height() / down >= 10;
  for (int i = 0; i < pages; ++i) {
    const int column = i % across, row = i / across;
    // Adding one before the division and taking it off afterwards leaves one pixel between fields,
    // but none at the end. A width of 19 with two across gives 0 to 9 and 10 to 19, right ends
    // excluded.
    const Rect field{area.left + (area.width() + 1) * column / across,
                     area.top + (area.height() + 1) * row / down,
                     area.left + (area.width() + 1) * (column + 1) / across - 1,
                     area.top + (area.height() + 1) * (row + 1) / down - 1};
    drawing.fill(field, kField);
    if (hasBorders) drawing.ring(field, kInk, kInk);
    if (hasNumbers) drawing.write(textOf(i + 1), field, kBlack, field);
  }
}

/// Along the edges, in each corner.
void drawCropMarks(Drawing& drawing, const Rect& sheet) {
  const int length = std::max(2, sheet.width() / 6);
  for (int x : {sheet.left, sheet.right - 1}) {
    drawing.fill({x, sheet.top, x + 1, sheet.top + length}, kBlack);
    drawing.fill({x, sheet.bottom - length, x + 1, sheet.bottom}, kBlack);
  }
  for (int y : {sheet.top, sheet.bottom - 1}) {
    drawing.fill({sheet.left, y, sheet.left + length, y + 1}, kBlack);
    drawing.fill({sheet.right - length, y, sheet.right, y + 1}, kBlack);
  }
}

/// The sheet below, which the upper one leaves free at one edge, with the rings that hold both.
Rect drawBinding(Drawing& drawing, int edge, Size proportions = kUpright) {
  constexpr int kOffset = 4, kRings = 4;
  const bool isSide = edge == 1;
  Rect place = fitted(drawing.area(), proportions);
  // Makes room for the rings, which stick out. Any edge other than 1 counts as the head.
  place = isSide ? Rect{place.left + 2, place.top, place.right + 2, place.bottom}
                 : Rect{place.left, place.top + 3, place.right, place.bottom};
  // Both sheets are kOffset smaller than the place in each direction. The lower one comes first,
  // so that the upper one covers it.
  drawSheet(drawing, {place.left + kOffset, place.top + kOffset, place.right, place.bottom});
  const Rect upper =
      drawSheet(drawing, {place.left, place.top, place.right - kOffset, place.bottom - kOffset});
  for (int i = 0; i < kRings; ++i) {
    // Puts a ring at the middle of each quarter of the edge: 40 pixels give 5, 15, 25 and 35.
    const int along = (2 * i + 1) * (isSide ? upper.height() : upper.width()) / (2 * kRings);
    const Rect ring = isSide ? Rect{upper.left - 4, upper.top + along, upper.left + 3, upper.top + along + 2}
                             : Rect{upper.left + along, upper.top - 4, upper.left + along + 2, upper.top + 3};
    drawing.fill(ring, kDark);
  }
  // Keeps print clear of the rings, which reach 3 pixels into the paper.
  return isSide ? Rect{upper.left + 3, upper.top, upper.right, upper.bottom}
                : Rect{upper.left, upper.top + 3, upper.right, upper.bottom};
}

/// A picture, whose pixels may be squares, above some lines of text.
void drawPrint(Drawing& drawing, const Rect& sheet, int pixels = 1) {
  const Rect area = inside(sheet, std::max(1, sheet.width() / 10));
  const int middle = area.top + area.height() / 2;
  const Rect picture{area.left, area.top, area.right, middle};
  photo(drawing, picture);
  // Works on what photo has just painted, so it must follow it.
  drawing.coarsen(picture, pixels);
  drawText(drawing, {area.left, middle + 2, area.right, area.bottom});
}

/// An empty sheet in the order's proportions, with a corner turned down.
Rect drawPaper(Drawing& drawing, const Rect& area) {
  const Size size{drawing.order.number(0, 210), drawing.order.number(1, 297)};
  // Small papers look small, but never so small that nobody sees them.
  const int share = std::min(100, 60 + std::max(size.width, size.height) * 40 / 300);
  // Half of the remaining share on either side. These are used as positions, not added to the
  // area's corner, so the area has to start at 0, 0.
  const int x = area.width() * (100 - share) / 200, y = area.height() * (100 - share) / 200;
  const Rect sheet = drawSheet(drawing, fitted({x, y, area.right - x, area.bottom - y}, size));
  const int corner = std::max(3, std::min(sheet.width(), sheet.height()) / 4);
  // The fold runs from start to end. The corner beyond it is painted out first, one pixel further
  // for the black line and kShade more for the shadow; then the flap goes on the near side.
  const Point start{sheet.right - corner, sheet.top}, end{sheet.right, sheet.top + corner};
  // With the shadow beside it.
  drawing.fill(Drawing::polygon({{start.x, start.y - 1},
                                 {end.x + kShade + 1, start.y - 1},
                                 {end.x + kShade + 1, end.y + 1},
                                 {end.x + 1, end.y + 1}}),
               kOutside);
  const Path flap = Drawing::polygon({start, end, {start.x, end.y}});
  drawing.fill(flap, kLight);
  drawing.fill(flap.stroked({}), kBlack);
  return sheet;
}

}  // namespace

// ---- sheets -----------------------------------------------------------------------------------------------------

void print(Drawing& drawing) {
  // Side of the squares in the picture, by quality. The entry for 0 is not read, since that sheet
  // stays empty. The quality must lie between 0 and 4, as it serves as an index.
  constexpr int kAllPicture = 4, kPixels[] = {1, 4, 2, 1};
  const int quality = drawing.order.number(0, 3);
  const Rect sheet = drawSheet(drawing, turned(drawing.order, 2));
  if (quality == kAllPicture)
    photo(drawing, sheet);
  else if (quality)
    drawPrint(drawing, sheet, kPixels[quality]);
  if (drawing.order.number(1, 0)) drawing.grey(sheet);
}

void paper(Drawing& drawing) {
  drawPaper(drawing, drawing.area());
}

void cards(Drawing& drawing) {
  const Rect sheet = drawPaper(drawing, drawing.area());
  // The dividing line takes this row, so the lower card starts one further down.
  const int middle = (sheet.top + sheet.bottom) / 2;
  drawing.fill({sheet.left, middle, sheet.right, middle + 1}, kLines);
  for (const Rect& half : {Rect{sheet.left, sheet.top, sheet.right, middle},
                           Rect{sheet.left, middle + 1, sheet.right, sheet.bottom}})
    photo(drawing, inside(half, 3));
}

void envelope(Drawing& drawing) {
  const Order& order = drawing.order;
  const Size size{order.number(0, 220), order.number(1, 110)};
  const Rect paper = drawSheet(drawing, size, kCream);
  // A square envelope counts as lying, with its flap at the top; a taller one has the flap at the
  // left.
  const bool isLying = size.width >= size.height;
  // Lines are two pixels wide in large pictures: shown in half the size they are still there.
  const int thick = drawing.area().width() > 60 ? 2 : 1;
  // The stroke width counts sixteenths of a pixel, so 16 is one pixel.
  const Path::Stroke line{.width = 16 * thick};
  const Point middle{(paper.left + paper.right) / 2, (paper.top + paper.bottom) / 2};
  const std::vector<Point> flap = isLying ? std::vector<Point>{{paper.left, paper.top},
                                                               {middle.x, paper.top + paper.height() * 2 / 5},
                                                               {paper.right - 1, paper.top}}
                                          : std::vector<Point>{{paper.left, paper.top},
                                                               {paper.left + paper.width() * 2 / 5, middle.y},
                                                               {paper.left, paper.bottom - 1}};
  drawing.fill(Drawing::polygon(flap).stroked(line), kLines);
  const int addressLines = drawing.area().width() > 16 ? 3 : 0;  // an icon has no room for them
  for (int i = 0; i < addressLines; ++i) {
    // Lines and gaps are equally thick. With thick 1 the lines start 8, 6 and 4 pixels before the
    // bottom, or before the right edge on a standing envelope.
    const int step = thick * 2 * i;
    drawing.fill(isLying ? Rect{middle.x, paper.bottom - thick * 8 + step, paper.right - thick * 3,
                                paper.bottom - thick * 7 + step}
                         : Rect{paper.right - thick * 8 + step, middle.y, paper.right - thick * 7 + step,
                                paper.bottom - thick * 3},
                 kInk);
  }
}

void full(Drawing& drawing) {
  photo(drawing, drawSheet(drawing, turned(drawing.order, 0)));
}

void snapshot(Drawing& drawing) {
  const Rect sheet = drawSheet(drawing, Size{2, 3});
  // The margin is a tenth of the width on all four sides.
  const int margin = drawing.order.number(0, 0) ? sheet.width() / 10 : 0;
  photo(drawing, inside(sheet, margin));
}

void chain(Drawing& drawing) {
  constexpr int kSheets = 3;
  const bool isLying = drawing.order.number(0, 0);
  const Rect all = drawSheet(drawing, isLying ? Size{21, 8} : Size{8, 21});
  photo(drawing, all);
  for (int i = 1; i < kSheets; ++i) {
    // One photo runs across the whole banner, and dotted lines mark the sheets at its thirds: a
    // length of 63 is cut at 21 and 42.
    const int cut = isLying ? all.left + all.width() * i / kSheets : all.top + all.height() * i / kSheets;
    for (int dot = isLying ? all.top : all.left; dot < (isLying ? all.bottom : all.right); dot += 2)
      drawing.fill(isLying ? Rect{cut, dot, cut + 1, dot + 1} : Rect{dot, cut, dot + 1, cut + 1}, kWhite);
  }
}

void fields(Drawing& drawing) {
  const Order& order = drawing.order;
  const int pages = order.number(0, 2), edge = order.number(3, 0);
  const bool isLying = order.number(1, 0);
  // The same number turns the paper here and arranges the pages in drawFields, so that the two
  // agree.
  const Rect sheet =
      edge ? drawBinding(drawing, edge, turned(order, 1)) : drawSheet(drawing, turned(order, 1));
  drawFields(drawing, sheet, pages, isLying, order.number(2, 1));
}

void grid(Drawing& drawing) {
  const int count = drawing.order.number(0, 2), gap = drawing.area().width() > 60 ? 3 : 2;
  const Rect all = fitted(inside(drawing.area(), 1), {6, 7});
  photo(drawing, all);
  for (int i = 1; i < count; ++i) {
    // Gaps are painted over the photo, so it runs on behind them. With a width of 60, two sheets
    // and a gap of 2, the gap covers 29 to 31 and both sheets are 29 wide. The frames below use
    // the same arithmetic and must change with it.
    const int x = all.left + (all.width() + gap) * i / count - gap,
              y = all.top + (all.height() + gap) * i / count - gap;
    // Not the outside: people click there, too.
    drawing.fill({x, all.top, x + gap, all.bottom}, kGap);
    drawing.fill({all.left, y, all.right, y + gap}, kGap);
  }
  for (int i = 0; i < count * count; ++i) {
    const int column = i % count, row = i / count;
    const Rect sheet{all.left + (all.width() + gap) * column / count,
                     all.top + (all.height() + gap) * row / count,
                     all.left + (all.width() + gap) * (column + 1) / count - gap,
                     all.top + (all.height() + gap) * (row + 1) / count - gap};
    drawing.ring(sheet, kBlack, kBlack);
    if (drawing.order.number(1, 0)) drawCropMarks(drawing, inside(sheet, 1));
  }
}

void part(Drawing& drawing) {
  const Order& order = drawing.order;
  const int count = order.number(0, 2), number = order.number(1, 1);
  const bool isPrinted = order.number(2, 1);
  const Rect area = drawing.area();
  const std::u16string text = textOf(number);
  if (isPrinted) {
    // Paints the photo at poster size, moved so that this sheet's part falls on the area. Sheet 5
    // of a 3 by 3 poster is in column 1 and row 1, counted from 0, so the photo starts one width
    // to the left and one height above.
    const int left = -area.width() * ((number - 1) % count), top = -area.height() * ((number - 1) / count);
    photo(drawing, {left, top, left + area.width() * count, top + area.height() * count});
    const Rect box{2, 2, 6 + 8 * static_cast<int>(text.size()), 16};
    drawing.fill(box, kWhite);
    drawing.write(text, box, kBlack, box);
  } else {
    drawing.fill(area, kFace);
    drawing.write(text, area, kShadow, area);
  }
  drawing.ring(area, isPrinted ? kBlack : kShadow, isPrinted ? kBlack : kShadow);
}

void bound(Drawing& drawing) {
  drawPrint(drawing, drawBinding(drawing, drawing.order.number(0, 1)));
  // Takes in the rings and the lower sheet, not just the print.
  if (drawing.order.number(1, 0)) drawing.grey(drawing.area());
}

void alignment(Drawing& drawing) {
  // In this function kLines is a count and hides the colour of that name.
  constexpr int kGroups = 4, kLines = 7;
  const Rect area = inside(drawSheet(drawing, kUpright), 8);
  for (int group = 0; group < kGroups; ++group)
    for (int line = 0; line < kLines; ++line) {
      // The lower half of the middle one stands exactly below the upper half.
      const int x = area.left + area.width() * line / kLines + 4, offset = line - kLines / 2;
      // Each half takes a third of its group's height; the last third stays empty to part the
      // groups.
      const int top = area.top + area.height() * group / kGroups, half = area.height() / kGroups / 3;
      drawing.fill({x, top, x + 2, top + half}, kBlack);
      drawing.fill({x + offset, top + half, x + offset + 2, top + 2 * half}, kInk);
    }
}

void booklet(Drawing& drawing) {
  const Rect area = fitted(drawing.area(), {7, 5});
  Sketch sketch(drawing, area);
  sketch.polygon({{4, 18}, {50, 28}, {96, 18}, {96, 96}, {50, 99}, {4, 96}}, kShadow, kShadow);
  sketch.polygon({{2, 6}, {50, 18}, {50, 96}, {2, 86}}, kWhite, kBlack);
  sketch.polygon({{50, 18}, {98, 6}, {98, 86}, {50, 96}}, kPaleField, kBlack);
  // The outside of a folded sheet with four pages: the last page is at the left, the first at the
  // right.
  drawing.write(u"4", sketch.at(Rect{6, 30, 44, 74}), kBlack, area);
  drawing.write(u"1", sketch.at(Rect{56, 30, 94, 74}), kBlack, area);
}

void mirrored(Drawing& drawing) {
  const Rect sheet = drawSheet(drawing, kUpright);
  Sketch sketch(drawing, sheet);
  // The triangles mirror each other at 50: 42 matches 58, and 10 matches 90.
  sketch.polygon({{42, 28}, {42, 72}, {10, 72}}, kLight, kShadow);
  sketch.polygon({{58, 28}, {58, 72}, {90, 72}}, 0x5A8AD0, 0x0A246A);
  const int axis = (sheet.left + sheet.right) / 2;
  for (int y = sheet.top + 3; y < sheet.bottom - 2; y += 4) drawing.fill({axis, y, axis + 1, y + 2}, kDark);
}

void copies(Drawing& drawing) {
  constexpr int kSheets = 3;
  const Order& order = drawing.order;
  const int count = order.number(0, 1), top = order.number(2, 1);
  const bool isCollated = order.number(1, 1);
  const Rect area = drawing.area();
  const int step = 4, width = 20, height = 28, heap = area.width() / kSheets;
  for (int copy = 0; copy < count; ++copy) {
    // A single heap takes the middle third; several fill the thirds from the left, so there is
    // room for three. The 2 * step is what the staggered sheets add to the width.
    const int left = (count == 1 ? heap : heap * copy) + (heap - width - 2 * step) / 2,
              upper = (area.height() - height - 2 * step) / 2;
    // The lowest sheet first, behind the others.
    for (int place = kSheets; place-- > 0;) {
      // In a collated heap the number follows the place, otherwise the heap. With top 1, collated
      // heaps show 1, 2, 3 from the front; uncollated, the first heap holds only 1s and the second
      // only 2s. Another top counts down from 3.
      const int fromTop = isCollated ? place : copy;
      const int number = top == 1 ? 1 + fromTop : kSheets - fromTop;
      const Rect sheet{left + place * step, upper + (kSheets - 1 - place) * step, left + place * step + width,
                       upper + (kSheets - 1 - place) * step + height};
      drawing.fill(sheet, kBlack);
      drawing.fill(inside(sheet, 1), place ? kPaleField : kWhite);
      // A sheet behind shows only a strip at its top and right, so its number goes into that
      // corner; in the middle it would be covered.
      const Rect corner{sheet.right - 8, sheet.top + 1, sheet.right - 1, sheet.top + 11};
      if (place)
        drawing.write(textOf(number), corner, kDark, sheet);
      else
        drawing.write(textOf(number), sheet, kBlack, sheet);
    }
  }
}

// ---- signs ------------------------------------------------------------------------------------------------------

void sharpened(Drawing& drawing) {
  const Rect sheet = drawSheet(drawing, kUpright);
  photo(drawing, sheet);
  // Only the left half loses detail, and only after the photo is there.
  drawing.coarsen({sheet.left, sheet.top, (sheet.left + sheet.right) / 2, sheet.bottom},
                  std::max(3, sheet.width() / 6));
}

void warning(Drawing& drawing) {
  Sketch sketch(drawing, fitted(drawing.area(), {10, 9}));
  sketch.polygon({{54, 8}, {99, 97}, {10, 97}}, kShadow, kShadow);
  sketch.polygon({{50, 4}, {95, 93}, {5, 93}}, 0xFFCC00, kBlack);
  sketch.polygon({{46, 34}, {54, 34}, {52, 66}, {48, 66}}, kBlack, kBlack);
  sketch.ellipse({45, 73, 56, 85}, kBlack);
}

void inks(Drawing& drawing) {
  constexpr Colour kInks[] = {0x0099CC, 0xCC0066, 0xFFCC00, 0x333333};
  const Rect area = drawing.area();
  const int side = area.height() / 3, gap = side / 4;
  // Four squares, each followed by a gap, end at the right edge. A height of 48 gives squares of
  // 16 and gaps of 4, so they start 80 pixels before it. The 4 must match the length of kInks.
  int x = area.right - 4 * (side + gap);
  for (Colour ink : kInks) {
    const Rect square{x, (area.height() - side) / 2, x + side, (area.height() + side) / 2};
    drawing.fill(square, ink);
    x += side + gap;
  }
}

void disk(Drawing& drawing) {
  Sketch sketch(drawing, fitted(inside(drawing.area(), 2), {1, 1}));
  sketch.polygon({{2, 2}, {86, 2}, {98, 14}, {98, 98}, {2, 98}}, 0x3A6EA5, 0x0A246A);
  sketch.fill({26, 5, 76, 36}, kLight);
  sketch.fill({58, 9, 68, 32}, 0x0A246A);
  sketch.fill({18, 50, 82, 96}, kWhite);
  for (int y : {60, 72, 84}) sketch.fill({26, y, 74, y + 5}, kLines);
}

void cross(Drawing& drawing) {
  Sketch sketch(drawing, fitted(inside(drawing.area(), 4), {1, 1}));
  // One outline of twelve points, clockwise from the upper left arm; those at 36 and 64 are the
  // inner corners.
  sketch.polygon({{16, 2},
                  {50, 36},
                  {84, 2},
                  {98, 16},
                  {64, 50},
                  {98, 84},
                  {84, 98},
                  {50, 64},
                  {16, 98},
                  {2, 84},
                  {36, 50},
                  {2, 16}},
                 0xCC3333, 0x990000);
}

}  // namespace rescomp
