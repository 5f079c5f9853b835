// The shapes that scripts name. To add one, write its function and its line in the table.

#include <algorithm>

#include "platform/programs/rescomp/Drawing.h"

namespace rescomp {
namespace {

Rect inside(const Rect& rect, int by) {
  return {rect.left + by, rect.top + by, rect.right - by, rect.bottom - by};
}

Colour faceOf(const Order& order) {
  return order.isHot ? kLight : kFace;
}

/// A push button that covers all of its rectangle.
void plate(Drawing& drawing) {
  const Rect area = drawing.area();
  const bool isDown = drawing.order.isDown;
  drawing.fill(area, faceOf(drawing.order));
  drawing.ring(area, isDown ? kDark : kWhite, isDown ? kWhite : kDark);
  drawing.ring(inside(area, 1), isDown ? kShadow : kLight, isDown ? kLight : kShadow);
  drawing.caption(inside(area, 3));
}

/// A round button.
void disc(Drawing& drawing) {
  const bool isDown = drawing.order.isDown;
  auto round = [&](const Rect& rect, Colour colour) {
    Path path;
    path.addEllipse({rect.left * 16, rect.top * 16, rect.right * 16, rect.bottom * 16});
    drawing.fill(path, colour);
  };
  const Rect area = drawing.area();
  round(area, kDark);
  round(inside(area, 1), isDown ? kShadow : kWhite);
  round({2, 2, area.right - 1, area.bottom - 1}, isDown ? kWhite : kShadow);
  round(inside(area, 2), faceOf(drawing.order));
  drawing.caption(inside(area, 4));
}

/// A sheet of paper with a corner turned down, and its shadow.
void sheet(Drawing& drawing) {
  const Rect area = drawing.area();
  const int shadow = std::min(area.width(), area.height()) < 24 ? 1 : 2;
  const Rect paper{0, 0, area.right - shadow, area.bottom - shadow};
  const int corner = std::max(3, paper.width() / 5);
  drawing.fill({shadow, corner + shadow, area.right, area.bottom}, kShadow);
  drawing.fill({shadow, shadow, paper.right - corner, area.bottom}, kShadow);

  auto outline = [&](int by) {
    return Drawing::polygon({{paper.left + by, paper.top + by},
                             {paper.right - corner, paper.top + by},
                             {paper.right - by, paper.top + corner},
                             {paper.right - by, paper.bottom - by},
                             {paper.left + by, paper.bottom - by}});
  };
  drawing.fill(outline(0), kBlack);
  drawing.fill(outline(1), drawing.order.isOff ? kLight : kWhite);
  drawing.fill(
      Drawing::polygon({{paper.right - corner, 0}, {paper.right, corner}, {paper.right - corner, corner}}),
      kBlack);
  drawing.fill(Drawing::polygon({{paper.right - corner + 1, 2},
                                 {paper.right - 2, corner - 1},
                                 {paper.right - corner + 1, corner - 1}}),
               kLight);
  drawing.caption({2, corner, paper.right - 2, paper.bottom - 1});
}

/// An ink tank, as full as far it is in its series: tank, COLOUR
void tank(Drawing& drawing) {
  const Rect area = drawing.area();
  const int neck = std::max(2, area.width() / 4), shoulder = std::max(2, area.height() / 12);
  drawing.fill({neck, 0, area.right - neck, shoulder + 1}, kDark);
  const Rect body{0, shoulder, area.right, area.bottom};
  drawing.fill(body, kWhite);
  drawing.ring(body, kShadow, kDark);
  const Rect glass = inside(body, 2);
  const int level = static_cast<int>(glass.height() * drawing.order.part + 0.5);
  const Rect ink{glass.left, glass.bottom - level, glass.right, glass.bottom};
  drawing.fill(ink, static_cast<Colour>(drawing.order.number(0, 0x336699)));
  const Rect label{glass.left, glass.top, glass.right, glass.top + 12};
  drawing.caption(label, kBlack);
  drawing.caption(label, kWhite, ink);
}

/// Three tabs one below the other, of which one is in front: tabs, 2
void tabs(Drawing& drawing) {
  const Rect area = drawing.area();
  constexpr int kTabs = 3, kFurther = 6;
  for (int i = 0; i < kTabs; ++i) {
    const bool isInFront = i + 1 == drawing.order.number(0, 1);
    const Rect tab{isInFront ? 0 : kFurther, area.height() * i / kTabs, area.right,
                   area.height() * (i + 1) / kTabs};
    drawing.fill(tab, isInFront ? kLight : kFace);
    drawing.ring(tab, kWhite, kShadow);
    if (isInFront) drawing.fill({tab.right - 1, tab.top + 1, tab.right, tab.bottom - 1}, kLight);
  }
  drawing.caption({kFurther, 0, area.right, area.height() / kTabs});
}

/// To the right; down, to the left and up with arrow, 1 to arrow, 3.
void arrow(Drawing& drawing) {
  const Rect area = drawing.area();
  const int turns = drawing.order.number(0, 0) & 3;
  // On a square of 16, pointing right.
  std::vector<Point> points{{1, 5}, {8, 5}, {8, 1}, {15, 8}, {8, 15}, {8, 11}, {1, 11}};
  for (Point& point : points) {
    for (int i = 0; i < turns; ++i) point = {16 - point.y, point.x};
    point = {point.x * area.width() / 16, point.y * area.height() / 16};
  }
  drawing.fill(Drawing::polygon(points), drawing.order.isOff   ? kShadow
                                         : drawing.order.isHot ? 0x336699
                                                               : 0x0A246A);
}

/// A raised edge around what lies behind it.
void frame(Drawing& drawing) {
  drawing.ring(drawing.area(), kWhite, kDark);
  drawing.ring(inside(drawing.area(), 1), kLight, kShadow);
  drawing.caption(inside(drawing.area(), 3));
}

/// The pointer over a link.
void hand(Drawing& drawing) {
  drawing.hotspot = {13, 5};
  drawing.sprite({8, 5}, {"     ##",           "    #oo#",         "    #oo#",         "    #oo#",
                          "    #oo#",          "    #oo###",       "    #oo#oo###",    "    #oo#oo#oo##",
                          "    #oo#oo#oo#o#",  " ## #oo#oo#oo#o#", "#oo##oooooooo#o#", "#ooo#ooooooooooo#",
                          " #oo#ooooooooooo#", "  #oooooooooooo#", "  #oooooooooooo#", "   #ooooooooooo#",
                          "   #oooooooooo#",   "    #ooooooooo#",  "    #oooooooo#",   "     #ooooooo#",
                          "     #########"});
}

constexpr struct {
  std::string_view name;
  Shape shape;
} kShapes[] = {{"plate", plate}, {"disc", disc},   {"sheet", sheet}, {"tank", tank},
               {"tabs", tabs},   {"arrow", arrow}, {"frame", frame}, {"hand", hand}};

}  // namespace

Shape findShape(std::string_view name) {
  auto found = std::ranges::find(kShapes, name, [](auto& known) { return known.name; });
  return found == std::end(kShapes) ? nullptr : found->shape;
}

}  // namespace rescomp
