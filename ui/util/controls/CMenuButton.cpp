/*
 * Draws a flat button with text and an arrow, coloured by its state. The state is shared between
 * the base class, which knows hover and press, and two flags here, for an open menu and for
 * visible focus. Mouse and focus handlers change it and cause a repaint; DrawItem then paints the
 * ground, the text and the arrow in that order.
 */
#include "ui/util/controls/CMenuButton.h"

#include "ui/util/links/CMemDC.h"

namespace kiv {

IMPLEMENT_DYNAMIC(CMenuButton, COwnButton)
BEGIN_MESSAGE_MAP(CMenuButton, COwnButton)
  ON_MESSAGE(WM_MOUSEACTIVATE, &CMenuButton::OnMouseActivate)
  ON_WM_MOUSEMOVE()
  ON_WM_LBUTTONUP()
  ON_WM_SETFOCUS()
  ON_WM_KILLFOCUS()
END_MESSAGE_MAP()

void CMenuButton::RaiseButton(int) {
  setHovering(false);
  if (std::exchange(isOpen_, false)) redraw();
}

/// A press that leaves the menu closes it. As a click it would open it again.
LRESULT CMenuButton::OnMouseActivate(WPARAM, LPARAM) {
  return isOpen_ ? MA_ACTIVATEANDEAT : Default();
}

void CMenuButton::OnMouseMove(UINT, CPoint point) {
  if (HitTest(point)) {
    // Captured, the mouse still reports here once it is outside, so that the other branch can end
    // the hover.
    capture();
    if (!isPressed()) setHovering(true, arrow_ != 0);
  } else {
    setPress(kUp);
    setHovering(false);
    letGo();
  }
  Default();
}

/// The press may have closed the menu, which has then raised the button under the mouse and given it the focus.
void CMenuButton::OnLButtonUp(UINT flags, CPoint point) {
  showsFocus_ = false;
  setHovering(true, false);
  COwnButton::OnLButtonUp(flags, point);
}

void CMenuButton::OnSetFocus(CWnd*) {
  // Focus that comes with a press is not shown; otherwise it gives the hover colour and an edge.
  if (isPressed()) return;
  showsFocus_ = true;
  redraw();
}

void CMenuButton::OnKillFocus(CWnd*) {
  Default();
  showsFocus_ = false;
  redraw();
}

void CMenuButton::DrawItem(DRAWITEMSTRUCT* item) {
  // Changes of selection or focus just invalidate the button; the full repaint that follows draws
  // them.
  if (!(item->itemAction & ODA_DRAWENTIRE)) return redraw();
  CString text;
  GetWindowText(text);
  CDC* target = CDC::FromHandle(item->hDC);
  const int textWidth = target->GetTextExtent(text).cx;
  CMemDC dc(target);
  CRect area(item->rcItem);
  drawGround(dc, area);

  // Pressed, the text moves 2 to the right and, as it is centred vertically, half of the 2 added
  // below: 1 down.
  area.left += isPressed() ? 6 : 4;
  area.bottom += isPressed() ? 2 : 0;
  dc->SelectObject(font_.GetFont());
  dc->SetBkMode(TRANSPARENT);
  dc->SetTextColor(GetSysColor(IsWindowEnabled() ? COLOR_MENUTEXT : COLOR_GRAYTEXT));
  dc->DrawText(text, area, DT_SINGLELINE | DT_VCENTER | DT_LEFT);
  drawArrow(dc, area, textWidth);
  dc->SelectStockObject(DEFAULT_GUI_FONT);
}

void CMenuButton::drawGround(CDC* dc, const CRect& area) {
  const bool isDown = isOpen_ || isPressed(), isHot = showsFocus_ || isHovering();
  dc->FillSolidRect(area, isDown ? pressedColour_ : isHot ? hoverColour_ : raisedColour_);
  // hasBorder_ matters just at rest; a pressed, open or hot button has its edge anyway.
  if (!isDown && !isHot && !hasBorder_) return;
  CPen light(PS_SOLID, 1, GetSysColor(COLOR_BTNHIGHLIGHT)), shadow(PS_SOLID, 1, GetSysColor(COLOR_BTNSHADOW));
  const int right = area.right - 1, bottom = area.bottom - 1;
  dc->SelectObject(isDown ? &shadow : &light);
  dc->MoveTo(area.left, bottom);
  dc->LineTo(area.left, area.top);
  dc->LineTo(area.right, area.top);
  dc->SelectObject(isDown ? &light : &shadow);
  // LineTo leaves out its end point, so these lines do not paint over the corners of the first
  // two.
  dc->MoveTo(right, area.top + 1);
  dc->LineTo(right, bottom);
  dc->LineTo(area.left, bottom);
  // The pens above are deleted on return, which GDI refuses while one is still selected.
  dc->SelectStockObject(BLACK_PEN);
}

void CMenuButton::drawArrow(CDC* dc, const CRect& area, int textWidth) {
  constexpr int kRows = 4;
  const bool pointsDown = arrow_ == 1;
  // Halfway between the end of the text and the right edge: left 4, right 100 and width 40 give
  // 72, or 68 for an arrow pointing down.
  const int middle = (area.left + area.right + textWidth) / 2 - (pointsDown ? 4 : 0), top = area.Height() / 2;
  const COLORREF colour = IsWindowEnabled() ? RGB(0, 0, 0) : GetSysColor(COLOR_GRAYTEXT);
  for (int row = 0; row < kRows; ++row) {
    // Pointing down, the rows are 7, 5, 3 and 1 wide; pointing up, 1, 3, 5 and 7.
    const int half = pointsDown ? kRows - 1 - row : row;
    dc->FillSolidRect(middle - half, top + row, 2 * half + 1, 1, colour);
  }
}

}  // namespace kiv
