#include <array>

#include "platform/programs/rescomp/Sheets.h"

namespace rescomp {
namespace {

/// What lies on the sheets that people see. The bar stands at the edge that left the printer first; on the empty side
/// it is broken, for it shines through.
enum class Face { kPrinted, kEmptyBarBelow, kEmptyBarAbove };

/// Draws in black lines on a white board of 1200 by 1500 points, whatever the picture's size.
class Board {
public:
  explicit Board(Drawing& drawing) : drawing_(drawing) { drawing.fill(drawing.area(), kWhite); }

  void shape(const std::vector<Point>& points, Colour colour = kWhite, int width = 6) {
    const Path path = outline(points, true);
    drawing_.fill(path, colour);
    drawing_.fill(path.stroked({.width = wide(width)}), kBlack);
  }
  void line(const std::vector<Point>& points, int width, std::span<const int> dashes = {}) {
    std::vector<int> lengths;
    for (int length : dashes) lengths.push_back(wide(length));
    drawing_.fill(
        outline(points, false).stroked({.width = wide(width), .end = Path::End::kFlat, .dashes = lengths}),
        kBlack);
  }
  /// From the first point, bent towards the two in the middle, to the last one, where its head is.
  void arrow(const std::array<Point, 4>& way, Point head) {
    Path path;
    path.moveTo(at(way[0]));
    path.curveTo(at(way[1]), at(way[2]), at(way[3]));
    drawing_.fill(path.stroked({.width = wide(18), .end = Path::End::kFlat}), kBlack);
    const Point end = way[3], side{head.y, -head.x};
    drawing_.fill(outline({{end.x + head.x, end.y + head.y},
                           {end.x + side.x * 3 / 4, end.y + side.y * 3 / 4},
                           {end.x - side.x * 3 / 4, end.y - side.y * 3 / 4}},
                          true),
                  kBlack);
  }

private:
  int wide(int length) const { return 16 * length * drawing_.area().width() / 1200; }
  Point at(Point point) const { return {wide(point.x), 16 * point.y * drawing_.area().height() / 1500}; }
  Path outline(const std::vector<Point>& points, bool isClosed) const {
    Path path;
    for (Point point : points) path.isEmpty() ? path.moveTo(at(point)) : path.lineTo(at(point));
    if (isClosed) path.close();
    return path;
  }

  Drawing& drawing_;
};

/// A stack whose corners are given from the upper left one on, as one reads. The sheets below look out at that side.
void drawStack(Board& board, const std::array<Point, 4>& corners, Point below, Face face) {
  for (int sheet = 2; sheet >= 0; --sheet) {
    std::vector<Point> points;
    for (Point corner : corners) points.push_back({corner.x + below.x * sheet, corner.y + below.y * sheet});
    board.shape(points, kWhite, 5);
  }
  /// In hundredths of the stack.
  auto row = [&](int from, int to, int down) {
    auto between = [](Point one, Point other, int part) {
      return Point{one.x + (other.x - one.x) * part / 100, one.y + (other.y - one.y) * part / 100};
    };
    const Point left = between(corners[0], corners[3], down), right = between(corners[1], corners[2], down);
    return std::vector{between(left, right, from), between(left, right, to)};
  };
  constexpr int kDashes[] = {16, 12};
  if (face != Face::kPrinted)
    return board.line(row(10, 90, face == Face::kEmptyBarBelow ? 88 : 12), 16, kDashes);
  board.line(row(10, 90, 88), 20);
  for (int down = 18; down < 80; down += 12) board.line(row(down < 25 ? 45 : 10, 90, down), 5);
}

/// Seen by who stands before it, with sheets that stand in its tray or lie where they come out.
void drawPrinter(Board& board, int top, bool hasPrinted, Face face) {
  auto shape = [&](std::vector<Point> points, Colour colour = kWhite) {
    for (Point& point : points) point.y += top;
    board.shape(points, colour);
  };
  shape({{440, 60}, {760, 60}, {775, 260}, {425, 260}});  // what the paper leans on
  if (!hasPrinted)
    drawStack(board, {{{465, top + 20}, {735, top + 20}, {735, top + 262}, {465, top + 262}}}, {12, -12},
              face);
  shape({{340, 250}, {860, 250}, {900, 300}, {300, 300}});
  shape({{300, 300}, {900, 300}, {900, 400}, {300, 400}});
  shape({{420, 335}, {780, 335}, {780, 365}, {420, 365}}, kBlack);
  shape({{430, 362}, {770, 362}, {835, 490}, {365, 490}});  // what it comes to lie on
  if (hasPrinted)
    drawStack(board, {{{465, top + 350}, {735, top + 350}, {785, top + 455}, {415, top + 455}}}, {0, 5},
              face);
}

}  // namespace

void restack(Drawing& drawing) {
  drawing.isBlackAndWhite = true;
  const bool isSameEdge = drawing.order.number(0, 1) == 1;
  const Face face = isSameEdge ? Face::kEmptyBarBelow : Face::kEmptyBarAbove;
  Board board(drawing);
  // The sheet's own bar, by which people know it in the pictures.
  board.line({{100, 20}, {1100, 20}}, 40);

  drawPrinter(board, 60, true, Face::kPrinted);
  board.arrow({{{270, 470}, {200, 480}, {170, 510}, {165, 560}}}, {-5, 50});

  drawStack(board, {{{200, 640}, {440, 640}, {440, 960}, {200, 960}}}, {14, 14}, Face::kPrinted);
  drawStack(board, {{{760, 640}, {1000, 640}, {1000, 960}, {760, 960}}}, {14, 14}, face);
  constexpr int kAxis[] = {26, 10, 6, 10};
  if (isSameEdge) {
    board.line({{320, 600}, {320, 1010}}, 5, kAxis);
    board.arrow({{{490, 690}, {530, 600}, {680, 600}, {715, 690}}}, {20, 50});
  } else {
    board.line({{160, 800}, {490, 800}}, 5, kAxis);
    board.arrow({{{500, 930}, {640, 930}, {640, 670}, {540, 670}}}, {-50, 0});
  }

  drawPrinter(board, 1000, false, face);
  board.arrow({{{860, 1040}, {860, 1070}, {860, 1100}, {860, 1140}}}, {0, 60});
}

}  // namespace rescomp
