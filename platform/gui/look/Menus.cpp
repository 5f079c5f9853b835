/*
 * Draws the parts of a menu straight onto a device context, with the shared strokes and the system
 * colours. Nothing is kept between calls, and menuItem puts the old text colour back. menuMark
 * paints only the mark's own pixels, so the row's ground has to be there before it.
 */
#include "platform/gui/look/Strokes.h"

namespace platform::look {

void menuFrame(HDC dc, const RECT& area) {
  windowFrame(dc, area, WS_POPUP | WS_DLGFRAME, 0);
}

void menuItem(HDC dc, const RECT& area, std::string_view label, States states) {
  constexpr int kText = 17;
  bool isSelected = states & kSelected, isOff = states & kDisabled;
  FillRect(dc, &area, brush(isSelected ? COLOR_HIGHLIGHT : COLOR_MENU));
  COLORREF oldColour = SetTextColor(dc, GetSysColor(isSelected && isOff ? COLOR_GRAYTEXT
                                                    : isSelected        ? COLOR_HIGHLIGHTTEXT
                                                                        : COLOR_MENUTEXT));
  RECT place{area.left + kText, area.top, area.right - kText, area.bottom};
  // A selected row hides its states from text(), kDisabled among them: its grey is already set
  // above.
  text(dc, place, label, DT_SINGLELINE | DT_VCENTER, isSelected ? kPlain : states);
  SetTextColor(dc, oldColour);
}

void menuSeparator(HDC dc, const RECT& area) {
  FillRect(dc, &area, brush(COLOR_MENU));
  groove(dc, area.left + 1, area.right - 1, area.top + (area.bottom - area.top) / 2 - 1);
}

void menuMark(HDC dc, const RECT& area, UINT kind, States states) {
  // Centres a picture of 7 x 7: in an area 16 wide, (16 - 7) / 2 places it 4 pixels from the left.
  POINT at{area.left + (area.right - area.left - 7) / 2, area.top + (area.bottom - area.top - 7) / 2};
  int ink = states & kDisabled ? COLOR_GRAYTEXT : states & kSelected ? COLOR_HIGHLIGHTTEXT : COLOR_MENUTEXT;
  if (kind == DFCS_MENUARROW)
    sprite(dc, at, {"  #", "  ##", "  ###", "  ####", "  ###", "  ##", "  #"}, ink);
  else if (kind == DFCS_MENUBULLET)
    sprite(dc, at, {"", "  ##", " ####", " ####", "  ##"}, ink);
  else
    sprite(dc, at, {"      #", "     ##", "#   ###", "## ###", "#####", " ###", "  #"}, ink);
}

}  // namespace platform::look
