// The printer's status window: its tabs, and the cartridges that it shows.

#include "platform/programs/rescomp/Scenes.h"
#include "platform/programs/rescomp/Sketch.h"

namespace rescomp {
namespace {

constexpr Colour kBand = 0xD6E4F6, kHotBand = 0xEBF3FD, kEdge = 0x8FAFD6, kNavy = 0x0A246A,
                 kAccent = 0xF09020, kSkyBlue = 0x5A8AD0;

/// Two prints, one on the other.
void prints(Drawing& drawing, const Rect& area) {
  Sketch sketch(drawing, area);
  sketch.polygon({{6, 4}, {62, 4}, {62, 76}, {6, 76}}, kWhite, kShadow);
  for (int line : {14, 24, 34, 44, 54, 64}) sketch.fill({14, line, 54, line + 4}, 0xA0A0A0);
  sketch.polygon({{30, 34}, {96, 34}, {96, 94}, {30, 94}}, kWhite, kDark);
  photo(drawing, sketch.at(Rect{36, 40, 90, 88}));
}

void wrench(Drawing& drawing, const Rect& area) {
  Sketch sketch(drawing, area);
  // The handle goes first, so that the head covers its end; the mouth is painted over both.
  sketch.polygon({{30, 42}, {42, 30}, {92, 80}, {80, 92}}, kSkyBlue, kNavy);
  sketch.ellipse({4, 4, 52, 52}, kNavy);
  sketch.ellipse({8, 8, 48, 48}, kSkyBlue);
  sketch.polygon({{0, 14}, {14, 0}, {36, 22}, {22, 36}}, kBand, kBand);  // its mouth
}

void drops(Drawing& drawing, const Rect& area) {
  Sketch sketch(drawing, area);
  constexpr struct {
    int left, top;
    Colour ink;
  } kDrops[] = {{28, 0, 0x0099FF}, {2, 42, 0xCC0099}, {54, 42, 0xFFCC00}};
  for (const auto& [left, top, ink] : kDrops) {
    // The tip stands above the middle of the round part, which spans left + 2 to left + 42. The
    // lower drops end at 42 + 56 = 98, just within the hundred.
    const Point tip{left + 22, top};
    sketch.polygon({tip, {left + 38, top + 30}, {left + 6, top + 30}}, ink, ink);
    sketch.ellipse({left + 2, top + 16, left + 42, top + 56}, ink);
    sketch.ellipse({left + 10, top + 28, left + 18, top + 42}, kWhite);
  }
}

void sliders(Drawing& drawing, const Rect& area) {
  Sketch sketch(drawing, area);
  // The rows lie at 14, 48 and 82. The last handle ends at 82 + 18 = 100, the lower edge, so a
  // fourth row would need a smaller step.
  int row = 14;
  for (int place : {60, 20, 44}) {
    sketch.polygon({{4, row}, {96, row}, {96, row + 8}, {4, row + 8}}, kWhite, kShadow);
    sketch.polygon({{place, row - 10}, {place + 16, row - 10}, {place + 16, row + 18}, {place, row + 18}},
                   kSkyBlue, kNavy);
    row += 34;
  }
}

void ground(Drawing& drawing, const Rect& area) {
  drawing.fill(area, kBand);
  drawing.fill({area.left, area.bottom - 1, area.right, area.bottom}, kEdge);
}

// A tab's first number is an index into this list, from 0 to 5, so changing the order changes the
// signs of existing tabs.
constexpr void (*kSigns[])(Drawing&, const Rect&) = {printer, prints, wrench, drops, phone, sliders};

}  // namespace

void band(Drawing& drawing) {
  ground(drawing, {0, 0, drawing.area().right, drawing.order.number(0, 0)});
}

void cartridge(Drawing& drawing) {
  Sketch sketch(drawing, drawing.area());
  const std::vector<int>& inks = drawing.order.numbers;
  const bool isThere = !drawing.order.isOff;
  // An absent cartridge keeps its shape in white with a faint outline; its inks and caption are
  // still painted.
  sketch.polygon({{8, 6}, {92, 6}, {92, 74}, {8, 74}}, isThere ? 0xC8C8C8 : kWhite, isThere ? kDark : kFace);
  sketch.polygon({{30, 74}, {70, 74}, {70, 92}, {30, 92}}, isThere ? kShadow : kWhite,
                 isThere ? kDark : kFace);
  const int count = static_cast<int>(inks.size());
  // Each number of the order is a colour. Three inks meet at 38 and 61 and end at 84, without
  // gaps, as both ends come from the whole width. With no inks the loop does not run, so nothing
  // is divided by 0.
  for (int i = 0; i < count; ++i)
    sketch.fill({16 + 68 * i / count, 16, 16 + 68 * (i + 1) / count, 48}, static_cast<Colour>(inks[i]));
  drawing.caption(sketch.at(Rect{16, 16, 84, 48}), kWhite);
}

void tab(Drawing& drawing) {
  constexpr int kSign = 32, kText = 16, kAbove = 4;
  const Rect area = drawing.area();
  const Order& order = drawing.order;
  ground(drawing, area);
  if (order.isDown || order.isHot) {
    // A hot tab leaves the bottom row free, so the line from ground stays; one that is only down
    // covers it and looks open below. If both hold, the line stays, but the colours are those of a
    // tab that is down.
    const Rect card{area.left + 1, kAbove - 2, area.right - 1, area.bottom - (order.isHot ? 1 : 0)};
    drawing.fill(card, kEdge);
    drawing.fill({card.left + 1, card.top, card.right - 1, card.bottom}, order.isDown ? kWhite : kHotBand);
    drawing.fill({card.left, card.top, card.right, card.top + 3}, order.isDown ? kAccent : kSkyBlue);
  }
  const int left = (area.width() - kSign) / 2, top = kAbove + 4;
  kSigns[order.number(0, 0)](drawing, {left, top, left + kSign, top + kSign});
  drawing.caption({area.left + 2, area.bottom - kText - 2, area.right - 2, area.bottom - 2}, kNavy);
}

}  // namespace rescomp
