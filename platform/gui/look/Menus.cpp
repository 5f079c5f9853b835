// Menus, and the slider's thumb.

#include "platform/gui/look/Strokes.h"

namespace platform::look {

void sliderThumb(HDC dc, const RECT& area, bool isUpright, States states) {
  // As if it lay: one that points to the right is the same with x and y exchanged.
  int breadth = isUpright ? area.bottom - area.top : area.right - area.left;
  int length = isUpright ? area.right - area.left : area.bottom - area.top;
  int point = breadth / 2;
  auto line = [&](int across, int along, int size, int colour) {
    if (size <= 0) return;
    if (isUpright)
      fill(dc, area.left + along, area.top + across, 1, size, colour);
    else
      fill(dc, area.left + across, area.top + along, size, 1, colour);
  };
  for (int along = 0; along < length; ++along) {
    int cut = std::max(0, along - (length - 1 - point)), last = breadth - 1 - cut;
    line(cut, along, last - cut, along ? COLOR_BTNFACE : COLOR_BTNHIGHLIGHT);
    if (along) line(cut, along, 1, COLOR_BTNHIGHLIGHT);
    if (along && last - 1 >= cut) line(last - 1, along, 1, COLOR_BTNSHADOW);
    line(last, along, 1, COLOR_3DDKSHADOW);
  }
  if (!(states & kDisabled)) return;
  for (int along = 2; along < length - point; ++along)  // every second pixel pale
    for (int across = 1 + along % 2; across < breadth - 2; across += 2)
      line(across, along, 1, COLOR_BTNHIGHLIGHT);
}

void sliderTick(HDC dc, POINT at, bool isUpright) {
  constexpr int kLength = 4;
  fill(dc, at.x, at.y, isUpright ? kLength : 1, isUpright ? 1 : kLength, COLOR_BTNTEXT);
}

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
  text(dc, place, label, DT_SINGLELINE | DT_VCENTER, isSelected ? kPlain : states);
  SetTextColor(dc, oldColour);
}

void menuSeparator(HDC dc, const RECT& area) {
  FillRect(dc, &area, brush(COLOR_MENU));
  groove(dc, area.left + 1, area.right - 1, area.top + (area.bottom - area.top) / 2 - 1);
}

void menuMark(HDC dc, const RECT& area, UINT kind, States states) {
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
