#include "platform/gui/gdi/DeviceContext.h"
#include "platform/gui/look/Strokes.h"

namespace platform::look {
namespace {

struct Ring {
  int topLeft, bottomRight;
};

/// How a window's edge looks from outside and inside, and how with BF_SOFT, as push buttons have it.
Ring outerRing(UINT edge, bool isSoft) {
  if (edge & BDR_RAISEDOUTER)
    return isSoft ? Ring{COLOR_BTNHIGHLIGHT, COLOR_3DDKSHADOW} : Ring{COLOR_3DLIGHT, COLOR_3DDKSHADOW};
  return {isSoft ? COLOR_3DDKSHADOW : COLOR_BTNSHADOW, COLOR_BTNHIGHLIGHT};
}
Ring innerRing(UINT edge, bool isSoft) {
  if (edge & BDR_RAISEDINNER)
    return isSoft ? Ring{COLOR_3DLIGHT, COLOR_BTNSHADOW} : Ring{COLOR_BTNHIGHLIGHT, COLOR_BTNSHADOW};
  return {isSoft ? COLOR_BTNSHADOW : COLOR_3DDKSHADOW, COLOR_3DLIGHT};
}

void sides(HDC dc, RECT& area, Ring colours, UINT flags) {
  if (flags & BF_MONO) colours = {COLOR_WINDOWFRAME, COLOR_WINDOWFRAME};
  if (flags & BF_FLAT) colours = {COLOR_BTNSHADOW, COLOR_BTNSHADOW};
  int width = area.right - area.left, height = area.bottom - area.top;
  if (flags & BF_TOP) fill(dc, area.left, area.top, width, 1, colours.topLeft);
  if (flags & BF_LEFT) fill(dc, area.left, area.top, 1, height, colours.topLeft);
  if (flags & BF_BOTTOM) fill(dc, area.left, area.bottom - 1, width, 1, colours.bottomRight);
  if (flags & BF_RIGHT) fill(dc, area.right - 1, area.top, 1, height, colours.bottomRight);
  area.left += !!(flags & BF_LEFT);
  area.top += !!(flags & BF_TOP);
  area.right -= !!(flags & BF_RIGHT);
  area.bottom -= !!(flags & BF_BOTTOM);
}

Way wayOf(UINT state) {
  constexpr Way kWays[] = {Way::kUp, Way::kDown, Way::kLeft, Way::kRight};
  return state == DFCS_SCROLLCOMBOBOX ? Way::kDown : kWays[state & 3];
}

}  // namespace

void ring(HDC dc, const RECT& area, int topLeft, int bottomRight) {
  RECT rest = area;
  sides(dc, rest, {topLeft, bottomRight}, BF_RECT);
}

void sunkenEdge(HDC dc, const RECT& area) {
  ring(dc, area, COLOR_BTNSHADOW, COLOR_BTNHIGHLIGHT);
  ring(dc, inside(area), COLOR_3DDKSHADOW, COLOR_3DLIGHT);
}

void raisedEdge(HDC dc, const RECT& area) {
  ring(dc, area, COLOR_BTNHIGHLIGHT, COLOR_3DDKSHADOW);
  ring(dc, inside(area), COLOR_3DLIGHT, COLOR_BTNSHADOW);
}

void thinEdge(HDC dc, const RECT& area) {
  ring(dc, area, COLOR_BTNSHADOW, COLOR_BTNHIGHLIGHT);
}

void groove(HDC dc, int left, int right, int y) {
  fill(dc, left, y, right - left, 1, COLOR_BTNSHADOW);
  fill(dc, left, y + 1, right - left, 1, COLOR_BTNHIGHLIGHT);
}

void edge(HDC dc, RECT& area, UINT edge, UINT flags) {
  RECT rest = area;
  bool isSoft = flags & BF_SOFT;
  if (edge & (BDR_RAISEDOUTER | BDR_SUNKENOUTER)) sides(dc, rest, outerRing(edge, isSoft), flags);
  if (edge & (BDR_RAISEDINNER | BDR_SUNKENINNER)) sides(dc, rest, innerRing(edge, isSoft), flags);
  if (flags & BF_MIDDLE) FillRect(dc, &rest, brush(COLOR_BTNFACE));
  if (flags & BF_ADJUST) area = rest;
}

bool shape(HDC dc, const RECT& area, DWORD style) {
  constexpr int kColours[] = {COLOR_3DDKSHADOW, COLOR_BTNSHADOW, COLOR_WINDOW};
  RECT place = area;
  switch (style & SS_TYPEMASK) {
    case SS_BLACKRECT:
    case SS_GRAYRECT:
    case SS_WHITERECT:
      return FillRect(dc, &area, brush(kColours[(style & SS_TYPEMASK) - SS_BLACKRECT]));
    case SS_BLACKFRAME:
    case SS_GRAYFRAME:
    case SS_WHITEFRAME:
      return FrameRect(dc, &area, brush(kColours[(style & SS_TYPEMASK) - SS_BLACKFRAME]));
    case SS_ETCHEDHORZ:
      edge(dc, place, EDGE_ETCHED, BF_TOP);
      return true;
    case SS_ETCHEDVERT:
      edge(dc, place, EDGE_ETCHED, BF_LEFT);
      return true;
    case SS_ETCHEDFRAME:
      edge(dc, place, EDGE_ETCHED, BF_RECT);
      return true;
  }
  return false;
}

bool frameControl(HDC dc, const RECT& area, UINT type, UINT state) {
  States states = (state & DFCS_PUSHED ? kPressed : 0) | (state & DFCS_INACTIVE ? kDisabled : 0) |
                  (state & DFCS_CHECKED ? kChecked : 0);
  POINT corner{area.left, area.top};
  UINT kind = state & 0xFF;
  if (type == DFC_SCROLL)
    arrowButton(dc, area, wayOf(kind), states);
  else if (type == DFC_BUTTON && kind == DFCS_BUTTONPUSH)
    button(dc, area, states);
  else if (type == DFC_BUTTON && kind == DFCS_BUTTONRADIO)
    radioButton(dc, corner, states);
  else if (type == DFC_BUTTON)
    checkBox(dc, corner, states | (kind == DFCS_BUTTON3STATE ? kMixed : 0));
  else if (type == DFC_CAPTION && kind <= DFCS_CAPTIONHELP)
    captionButton(dc, area, kind, states);
  else if (type == DFC_MENU && kind <= DFCS_MENUBULLET)
    menuMark(dc, area, kind, states);
  else
    return false;
  return true;
}

}  // namespace platform::look

using namespace platform;

BOOL WINAPI DrawEdge(HDC dc, LPRECT area, UINT edge, UINT flags) {
  if (!gdi::surfaceOf(dc) || !area) return FALSE;
  look::edge(dc, *area, edge, flags);
  return TRUE;
}

BOOL WINAPI DrawFrameControl(HDC dc, LPRECT area, UINT kind, UINT state) {
  return gdi::surfaceOf(dc) && area && look::frameControl(dc, *area, kind, state);
}
