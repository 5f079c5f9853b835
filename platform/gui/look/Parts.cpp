// Buttons of all kinds, and what belongs to lists, trees and tabs.

#include <algorithm>

#include "platform/gui/gdi/DeviceContext.h"
#include "platform/gui/look/Strokes.h"

namespace platform::look {
namespace {

/// What is grey is grey on grey.
int fieldPaper(States states) {
  // A box shows the grey face while it is pressed, too, and turns white again when let go.
  return states & (kDisabled | kPressed | kMixed) ? COLOR_BTNFACE : COLOR_WINDOW;
}
int ink(States states) {
  return states & (kDisabled | kMixed) ? COLOR_GRAYTEXT : COLOR_WINDOWTEXT;
}

constexpr int kRowText = 2, kFieldText = 1;  // where the text begins
// Draws one line of text for row() and comboBox(), which differ only in how far from the sides it
// begins. The ground is painted only when selected; otherwise what the caller has painted stays.
void rowFrom(HDC dc, const RECT& area, int beside, std::string_view label, States states, UINT format) {
  // In a disabled list paper and texts are grey already.
  bool isFaded = states & kFaded, isOff = states & kDisabled, isSelected = states & kSelected;
  int ground = !isFaded ? COLOR_HIGHLIGHT : isOff ? COLOR_BTNSHADOW : COLOR_BTNFACE;
  // Goes with the ground above: faded but enabled is window text on the button face, faded and
  // disabled is face colour on shadow, and a selection that is not faded has light letters on the
  // highlight.
  int letters = !isSelected || (isFaded && !isOff) ? COLOR_WINDOWTEXT
                : isOff                            ? COLOR_BTNFACE
                                                   : COLOR_HIGHLIGHTTEXT;
  if (isSelected) FillRect(dc, &area, brush(ground));
  COLORREF oldColour = SetTextColor(dc, GetSysColor(letters));
  text(dc, {area.left + beside, area.top, area.right - beside, area.bottom}, label,
       format | DT_SINGLELINE | DT_NOPREFIX | DT_VCENTER | DT_END_ELLIPSIS, isSelected ? kPlain : states);
  SetTextColor(dc, oldColour);
  // Last, so that the ground does not cover it, and around the whole area rather than the text's
  // place.
  if (states & kFocused) focus(dc, area);
}

}  // namespace

void button(HDC dc, const RECT& area, States states) {
  RECT rest = area;
  // The black ring takes the outermost pixel, and the button itself becomes one pixel smaller on
  // each side.
  if (states & kDefault) {
    ring(dc, rest, COLOR_WINDOWFRAME, COLOR_WINDOWFRAME);
    rest = inside(rest);
  }
  FillRect(dc, &rest, brush(COLOR_BTNFACE));
  if (states & kPressed)
    ring(dc, rest, COLOR_BTNSHADOW, COLOR_BTNSHADOW);
  else
    raisedEdge(dc, rest);
}

void pushButton(HDC dc, const RECT& area, std::string_view label, States states) {
  button(dc, area, states);
  RECT place = inside(area, 2);
  // The label goes one pixel right and down with the pressed button. The focus below is measured
  // from the area and stays where it is.
  if (states & kPressed) place = moved(place, 1, 1);
  COLORREF oldColour = SetTextColor(dc, GetSysColor(COLOR_BTNTEXT));
  text(dc, place, label, DT_CENTER | DT_VCENTER | DT_SINGLELINE, states);
  SetTextColor(dc, oldColour);
  if (states & kFocused) focus(dc, inside(area, 4));
}

void checkBox(HDC dc, POINT at, States states) {
  RECT box{at.x, at.y, at.x + kCheckBox, at.y + kCheckBox};
  RECT paper = inside(box, 2);
  FillRect(dc, &paper, brush(fieldPaper(states)));
  sunkenEdge(dc, box);
  // A mixed box gets its tick as well; ink() makes it grey.
  if (!(states & (kChecked | kMixed))) return;
  // The tick is seven columns, each three pixels high. They go down to the third, which covers
  // rows 7 to 9, and then up to rows 3 to 5 in the last.
  constexpr int kTops[] = {5, 6, 7, 6, 5, 4, 3};
  for (int i = 0; i < 7; ++i) fill(dc, at.x + 3 + i, at.y + kTops[i], 1, 3, ink(states));
}

void radioButton(HDC dc, POINT at, States states) {
  sprite(dc, at,
         {"    gggg    ", "  ggDDDDgg  ", " gDDPPPPDDW ", " gDPPPPPP-W ", "gDPPPPPPPP-W", "gDPPPPPPPP-W",
          "gDPPPPPPPP-W", "gDPPPPPPPP-W", " gDPPPPPP-W ", " g--PPPP--W ", "  WW----WW  ", "    WWWW    "},
         COLOR_BTNTEXT, fieldPaper(states));
  // The dot is 4 x 4 in a circle of 12 x 12, so 4 pixels remain on each side.
  if (states & kChecked) sprite(dc, {at.x + 4, at.y + 4}, {" ##", "####", "####", " ##"}, ink(states));
}

void groupBox(HDC dc, const RECT& area, std::string_view label, States states) {
  constexpr int kTop = 6, kText = 9, kGap = 2;
  SIZE size = label.empty() ? SIZE{} : textSize(dc, label);
  // The gap in the top line leaves 2 pixels on both sides of the label: with one 30 wide, the text
  // goes from 9 to 39 and the gap from 7 to 41. Without a label both ends are at the left border,
  // so the first piece falls away and the second is the whole line.
  int gapBegins = label.empty() ? area.left : area.left + kText - kGap;
  int gapEnds = label.empty() ? area.left : area.left + kText + size.cx + kGap;
  // White first: where both meet, grey is above.
  for (int by : {1, 0}) {
    int colour = by ? COLOR_BTNHIGHLIGHT : COLOR_BTNSHADOW;
    // Each of the two frames is one pixel smaller than the area, so that the white one, moved by
    // one, still ends at the area's border.
    int left = area.left + by, top = area.top + kTop + by, right = area.right - 1 + by,
        bottom = area.bottom - 1 + by;
    if (gapBegins > left) fill(dc, left, top, gapBegins - left, 1, colour);
    if (right > gapEnds) fill(dc, std::max(gapEnds, left), top, right - std::max(gapEnds, left), 1, colour);
    fill(dc, left, top, 1, bottom - top, colour);
    fill(dc, right - 1, top, 1, bottom - top, colour);
    fill(dc, left, bottom - 1, right - left, 1, colour);
  }
  // The top line lies 6 pixels below the area's top, where the label begins, and so runs beside
  // the text rather than above it.
  RECT place{area.left + kText, area.top, area.right - kText, area.top + std::max<LONG>(size.cy, kRow)};
  text(dc, place, label, DT_SINGLELINE, states);
}

void arrowButton(HDC dc, const RECT& area, Way way, States states) {
  FillRect(dc, &area, brush(COLOR_BTNFACE));
  if (states & kPressed) {
    ring(dc, area, COLOR_BTNSHADOW, COLOR_BTNSHADOW);
  } else {
    ring(dc, area, COLOR_3DLIGHT, COLOR_3DDKSHADOW);
    ring(dc, inside(area), COLOR_BTNHIGHLIGHT, COLOR_BTNSHADOW);
  }
  arrow(dc, states & kPressed ? moved(area, 1, 1) : area, way, states);
}

void spinButton(HDC dc, const RECT& area, Way way, States states) {
  // Only kPressed is passed on: with kDefault, button() would add a black ring.
  button(dc, area, states & kPressed);
  arrow(dc, states & kPressed ? moved(area, 1, 1) : area, way, states);
}

void scrollShaft(HDC dc, const RECT& area, States states) {
  // Every second pixel white.
  static const HBRUSH kWoven = [] {
    WORD rows[8];
    // 0x55 and 0xAA are each other's bits inverted, so the pixels of neighbouring rows are shifted
    // by one. The rows of a bitmap are padded to 16 bits, hence a WORD for each.
    for (int i = 0; i < 8; ++i) rows[i] = i % 2 ? 0xAA : 0x55;
    HBITMAP pattern = CreateBitmap(8, 8, 1, 1, rows);
    HBRUSH made = CreatePatternBrush(pattern);
    DeleteObject(pattern);
    gdi::makeStock(made);
    return made;
  }();
  if (states & kPressed) {
    FillRect(dc, &area, brush(COLOR_3DDKSHADOW));
    return;
  }
  // A pattern of one bit has no colours of its own: its 0 bits take the text colour and its 1 bits
  // the background colour. Both must be set before FillRect, and are put back afterwards.
  COLORREF oldText = SetTextColor(dc, GetSysColor(COLOR_BTNHIGHLIGHT));
  COLORREF oldBack = SetBkColor(dc, GetSysColor(COLOR_SCROLLBAR));
  FillRect(dc, &area, kWoven);
  SetBkColor(dc, oldBack);
  SetTextColor(dc, oldText);
}

void scrollThumb(HDC dc, const RECT& area) {
  FillRect(dc, &area, brush(COLOR_BTNFACE));
  ring(dc, area, COLOR_3DLIGHT, COLOR_3DDKSHADOW);
  ring(dc, inside(area), COLOR_BTNHIGHLIGHT, COLOR_BTNSHADOW);
}

void row(HDC dc, const RECT& area, std::string_view label, States states, UINT format) {
  rowFrom(dc, area, kRowText, label, states, format);
}

RECT comboField(const RECT& area) {
  RECT field = inside(area, 3);
  // The field leaves room for the arrow: in an area 100 wide it goes from 3 to 81, and comboBox
  // puts the arrow button from 82 to 98.
  field.right -= GetSystemMetrics(SM_CXVSCROLL);
  return field;
}

void comboBox(HDC dc, const RECT& area, std::string_view label, States states) {
  sunkenEdge(dc, area);
  RECT field = comboField(area);
  // With the focus the field looks selected, and is drawn even when the label is empty. Without
  // either, the paper in it is left alone.
  if (!label.empty() || states & kFocused)
    rowFrom(dc, field, kFieldText, label,
            (states & (kDisabled | kFocused)) | (states & kFocused ? kSelected : 0), DT_LEFT);
  arrowButton(dc, {field.right + 1, area.top + 2, area.right - 2, area.bottom - 2}, Way::kDown,
              states & (kDisabled | kPressed));
}

void headerCell(HDC dc, const RECT& area, std::string_view label, States states) {
  // As with spinButton, no other state than kPressed may reach button().
  button(dc, area, states & kPressed);
  RECT place = inside(area, 2);
  place.left += 4;
  place.right -= 4;
  COLORREF oldColour = SetTextColor(dc, GetSysColor(COLOR_BTNTEXT));
  text(dc, states & kPressed ? moved(place, 1, 1) : place, label,
       DT_SINGLELINE | DT_NOPREFIX | DT_VCENTER | DT_END_ELLIPSIS);
  SetTextColor(dc, oldColour);
}

void tab(HDC dc, const RECT& area, std::string_view label, States states) {
  RECT place = area;
  if (states & kSelected) {
    // The selected tab grows over its neighbours by two pixels and by one below, so it has to be
    // drawn after them.
    place = {area.left - 2, area.top - 2, area.right + 2, area.bottom + 1};
    // The sides and the top line are left out here, as they are drawn below for both kinds of tab.
    fill(dc, place.left + 1, place.top + 1, place.right - place.left - 2, place.bottom - place.top - 1,
         COLOR_BTNFACE);
  }
  auto [left, top, right, bottom] = place;
  // The corners are cut: the top line begins two pixels in, and a single pixel joins it to the
  // side that starts two rows down.
  fill(dc, left + 2, top, right - left - 4, 1, COLOR_BTNHIGHLIGHT);
  fill(dc, left + 1, top + 1, 1, 1, COLOR_BTNHIGHLIGHT);
  fill(dc, left, top + 2, 1, bottom - top - 2, COLOR_BTNHIGHLIGHT);
  fill(dc, right - 2, top + 1, 1, 1, COLOR_3DDKSHADOW);
  fill(dc, right - 2, top + 2, 1, bottom - top - 2, COLOR_BTNSHADOW);
  fill(dc, right - 1, top + 2, 1, bottom - top - 2, COLOR_3DDKSHADOW);
  // The label rises by 2 with the selected tab. It is centred in the area and not in the grown
  // place, so it does not move sideways.
  RECT middle = states & kSelected ? moved(area, 0, -2) : area;
  text(dc, middle, label, DT_SINGLELINE | DT_CENTER | DT_VCENTER, states);
  if (states & kFocused) focus(dc, {area.left + 2, area.top - 1, area.right - 2, area.bottom - 3});
}

void openBox(HDC dc, POINT at, bool isOpen) {
  if (isOpen)
    sprite(dc, at,
           {"ggggggggg", "gPPPPPPPg", "gPPPPPPPg", "gPPPPPPPg", "gP#####Pg", "gPPPPPPPg", "gPPPPPPPg",
            "gPPPPPPPg", "ggggggggg"});
  else
    sprite(dc, at,
           {"ggggggggg", "gPPPPPPPg", "gPPP#PPPg", "gPPP#PPPg", "gP#####Pg", "gPPP#PPPg", "gPPP#PPPg",
            "gPPPPPPPg", "ggggggggg"});
}

void toolTip(HDC dc, const RECT& area, std::string_view label, bool wraps) {
  ring(dc, area, COLOR_WINDOWFRAME, COLOR_WINDOWFRAME);
  RECT rest = inside(area);
  FillRect(dc, &rest, brush(COLOR_INFOBK));
  COLORREF oldColour = SetTextColor(dc, GetSysColor(COLOR_INFOTEXT));
  text(dc, {area.left + 4, area.top + 2, area.right - 4, area.bottom}, label,
       DT_NOPREFIX | (wraps ? DT_WORDBREAK : 0));
  SetTextColor(dc, oldColour);
}

}  // namespace platform::look
