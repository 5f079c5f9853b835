#include "platform/gui/controls/RowList.h"

#include <algorithm>

namespace platform {

LRESULT RowList::answer(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case LB_GETTOPINDEX:
      return scroller_.first();
    case LB_GETITEMHEIGHT:
      return textHeight();
    case LB_GETITEMRECT:
      *reinterpret_cast<RECT*>(lParam) = rowArea(static_cast<int>(wParam));
      return LB_OKAY;
  }
  return Control::answer(message, wParam, lParam);
}

void RowList::paint(HDC dc, const RECT& area) {
  scroller_.paint(dc, area);
  RECT rest = scroller_.rest(area);
  for (int row = scroller_.first(); row < rows().count(); ++row) {
    RECT place = rowArea(row);
    if (place.top >= rest.bottom) break;
    look::States states = lookStates();
    if (row != marked())
      states &= look::kDisabled;
    else
      states |= look::kSelected | (isEnabled() ? 0 : look::kFaded);
    look::row(dc, place, rows().text(row), states);
  }
}

int RowList::page() const {
  return std::max<int>(area().bottom / textHeight(), 1);
}

RECT RowList::rowArea(int row) const {
  RECT rest = scroller_.rest(area());
  int height = textHeight(), top = rest.top + (row - scroller_.first()) * height;
  return {rest.left, top, rest.right, top + height};
}

int RowList::rowAt(POINT point, bool nearest) const {
  RECT rest = scroller_.rest(area());
  if (rows().count() == 0) return -1;
  if (!nearest && !contains(rest, point)) return -1;
  int height = textHeight(), y = point.y - rest.top;
  int row = scroller_.first() + (y < 0 ? -1 : y / height);
  if (nearest) return std::clamp(row, 0, rows().count() - 1);
  return row < rows().count() ? row : -1;
}

void RowList::arrange(int visibleRow) {
  scroller_.set(rows().count(), page());
  if (visibleRow >= 0) scroller_.show(visibleRow);
  repaint();
}

}  // namespace platform
