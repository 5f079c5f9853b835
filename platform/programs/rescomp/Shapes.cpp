// The shapes that scripts name. To add one, write its function and its line in the table.

#include <algorithm>

#include "platform/programs/rescomp/Drawing.h"
#include "platform/programs/rescomp/Scenes.h"
#include "platform/programs/rescomp/Sheets.h"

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

/// A push button with an arrow at its end, 1 at its beginning: step, BACKWARD
void step(Drawing& drawing) {
  plate(drawing);
  const Rect area = drawing.area();
  const bool isBackward = drawing.order.number(0, 0) != 0;
  const int moved = drawing.order.isDown ? 1 : 0, y = area.height() / 2 + moved;
  const int tip = (isBackward ? 7 : area.right - 7) + moved, foot = tip + (isBackward ? 4 : -4);
  drawing.fill(Drawing::polygon({{foot, y - 4}, {tip, y}, {foot, y + 4}}),
               drawing.order.isOff ? kShadow : kBlack);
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

/// From a colour towards another one, by so many hundredths.
Colour mixed(Colour from, Colour to, int hundredths) {
  Colour result = 0;
  for (int shift : {0, 8, 16}) {
    const int one = from >> shift & 0xFF, other = to >> shift & 0xFF;
    result |= static_cast<Colour>(one + (other - one) * hundredths / 100) << shift;
  }
  return result;
}

/// One colour with a white text: field, COLOUR
void field(Drawing& drawing) {
  drawing.fill(drawing.area(), static_cast<Colour>(drawing.order.number(0, kShadow)));
  drawing.caption(inside(drawing.area(), 6), kWhite);
}

/// Round, 18 pixels wide, with a white mark, counted from 0, a tick, arrow, exclamation mark or cross: sign, COLOUR,
/// MARK
void sign(Drawing& drawing) {
  static const std::vector<std::string_view> kMarks[] = {
      {"       o", "      oo", "     ooo", "o   ooo ", "oo ooo  ", "ooooo   ", " ooo    ", "  o     "},
      {"  o     ", "  oo    ", "  ooo   ", "  oooo  ", "  oooo  ", "  ooo   ", "  oo    ", "  o     "},
      {"   oo   ", "   oo   ", "   oo   ", "   oo   ", "   oo   ", "        ", "   oo   ", "   oo   "},
      {"oo    oo", "ooo  ooo", " oooooo ", "  oooo  ", "  oooo  ", " oooooo ", "ooo  ooo", "oo    oo"},
  };
  const auto colour = static_cast<Colour>(drawing.order.number(0, kShadow));
  for (int by : {0, 1}) {
    const Rect rect = inside(drawing.area(), by);
    Path path;
    path.addEllipse({rect.left * 16, rect.top * 16, rect.right * 16, rect.bottom * 16});
    drawing.fill(path, by ? colour : mixed(colour, kBlack, 35));
  }
  const auto mark = static_cast<size_t>(drawing.order.number(1, -1));
  if (mark < std::size(kMarks)) drawing.sprite({5, 5}, kMarks[mark]);
}

/// A glass of ink, lit from the left.
void glass(Drawing& drawing, const Rect& glass, Colour ink, double part) {
  // Where a colour ends, in hundredths of the width, and how it is changed there.
  constexpr struct {
    int end;
    Colour towards;
    int hundredths;
  } kLight[] = {{12, kBlack, 15}, {24, kWhite, 25}, {38, kWhite, 45}, {50, kWhite, 20},
                {76, kWhite, 0},  {90, kBlack, 15}, {100, kBlack, 30}};
  const int surface = glass.bottom - static_cast<int>(glass.height() * part + 0.5);
  int left = glass.left;
  for (const auto& [end, towards, hundredths] : kLight) {
    const int right = glass.left + (glass.width() * end + 50) / 100;
    drawing.fill({left, glass.top, right, surface}, mixed(0xF4F4F4, towards, hundredths / 3));
    drawing.fill({left, surface, right, glass.bottom}, mixed(ink, towards, hundredths));
    left = right;
  }
  if (part > 0) drawing.fill({glass.left, surface, glass.right, surface + 1}, mixed(ink, kWhite, 60));
}

/// Says which ink it is, also of an empty glass.
void drop(Drawing& drawing, Point corner, Colour ink) {
  constexpr std::string_view kRows[] = {"...#...", "...#...", "..###..", ".#####.",
                                        "#######", "#######", ".#####.", "..###.."};
  for (int y = 0; y < std::ssize(kRows); ++y) {
    const int left = static_cast<int>(kRows[y].find('#')), width = 7 - 2 * left;
    drawing.fill(Rect{left, y, left + width, y + 1} + corner, ink);
  }
  drawing.fill(Rect{1, 4, 2, 6} + corner, mixed(ink, kWhite, 60));
}

/// An ink tank, as full as far it is in its series, with a glass for each ink: tank, COLOUR, COLOUR ... Nobody knows
/// how full one is that is off.
void tank(Drawing& drawing) {
  const Rect area = drawing.area();
  const bool isOff = drawing.order.isOff;
  const int cap = std::max(3, area.height() / 16);
  const Rect lid{area.width() / 6, 0, area.width() / 2, cap + 2};
  drawing.fill(lid, 0x666666);
  drawing.ring(lid, 0x999999, kDark);
  auto rounded = [&](const Rect& rect, int corner, Colour colour) {
    Path path;
    path.addRoundedRect(Path::around(rect), {corner * 16, corner * 16});
    drawing.fill(path, colour);
  };
  const Rect body{0, cap, area.right, area.bottom};
  rounded(body, 8, isOff ? kShadow : kDark);
  rounded(inside(body, 1), 6, kWhite);
  rounded({1, cap + 2, area.right - 1, area.bottom - 1}, 6, kLight);

  const std::vector<int>& inks = drawing.order.numbers;
  const int count = std::max<int>(1, static_cast<int>(inks.size()));
  constexpr int kFoot = 12;
  const bool hasFoot = area.height() >= 5 * kFoot && !isOff;
  Rect room = inside(body, 4);
  if (hasFoot) room.bottom -= kFoot - 2;
  drawing.ring(inside(room, -1), kShadow, kWhite);
  for (int i = 0; i < count; ++i) {
    const int left = room.left + (room.width() + 1) * i / count;
    const int right = room.left + (room.width() + 1) * (i + 1) / count - 1;
    const auto ink = static_cast<Colour>(drawing.order.number(static_cast<size_t>(i), 0x336699));
    glass(drawing, {left, room.top, right, room.bottom}, ink, isOff ? 0 : drawing.order.part);
    if (hasFoot) drop(drawing, {(left + right) / 2 - 3, room.bottom + 2}, ink);
  }
  drawing.caption(room);
}

/// The preferences' page selector: three tabs one below the other, of which one is in front and opens to the page on
/// its right: tabs, 2
void tabs(Drawing& drawing) {
  constexpr int kFurther = 6, kEdge = 4;
  constexpr int kBorders[] = {45, 138, 235, 325};  // of a picture that is 390 high
  const Rect area = drawing.area();
  for (int i = 0; i < 3; ++i) {
    const bool isInFront = i + 1 == drawing.order.number(0, 1);
    const int left = area.width() * 20 / 225 - (isInFront ? kFurther : 0);
    const Rect tab{left, area.height() * kBorders[i] / 390, isInFront ? area.right : area.right - kEdge,
                   area.height() * kBorders[i + 1] / 390};
    drawing.fill(tab, kFace);
    drawing.ring(tab, kWhite, kShadow);
    if (!isInFront) continue;
    drawing.fill({tab.right - 1, tab.top, tab.right, tab.top + 1}, kWhite);
    drawing.fill({tab.right - 1, tab.top + 1, tab.right, tab.bottom - 1}, kFace);
  }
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
} kShapes[] = {{"plate", plate},         {"disc", disc},           {"sheet", sheet},
               {"tank", tank},           {"tabs", tabs},           {"arrow", arrow},
               {"frame", frame},         {"hand", hand},           {"printer", printer},
               {"balloon", balloon},     {"skin", skin},           {"globe", globe},
               {"print", print},         {"paper", paper},         {"cards", cards},
               {"envelope", envelope},   {"full", full},           {"chain", chain},
               {"fields", fields},       {"grid", grid},           {"bound", bound},
               {"booklet", booklet},     {"mirrored", mirrored},   {"copies", copies},
               {"sharpened", sharpened}, {"warning", warning},     {"inks", inks},
               {"disk", disk},           {"cross", cross},         {"scanner", scanner},
               {"step", step},           {"field", field},         {"sign", sign},
               {"banner", banner},       {"phone", phone},         {"snapshot", snapshot},
               {"head", head},           {"question", question},   {"tab", tab},
               {"band", band},           {"cartridge", cartridge}, {"part", part},
               {"alignment", alignment}, {"restack", restack}};

}  // namespace

Shape findShape(std::string_view name) {
  auto found = std::ranges::find(kShapes, name, [](auto& known) { return known.name; });
  return found == std::end(kShapes) ? nullptr : found->shape;
}

}  // namespace rescomp
