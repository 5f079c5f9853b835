#include "ui/prefs/window/drawEdge.h"

namespace kiv {

void drawEdge(CDC& dc, const CRect& area, COLORREF topAndLeft, COLORREF bottomAndRight) {
  dc.FillSolidRect(area.left, area.top, area.Width(), 1, topAndLeft);
  dc.FillSolidRect(area.left, area.top, 1, area.Height(), topAndLeft);
  dc.FillSolidRect(area.left, area.bottom - 1, area.Width(), 1, bottomAndRight);
  dc.FillSolidRect(area.right - 1, area.top, 1, area.Height(), bottomAndRight);
}

}  // namespace kiv
