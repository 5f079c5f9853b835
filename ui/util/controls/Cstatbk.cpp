/*
 * Gives a static control the look of a menu item and keeps its highlight in step with the mouse. A
 * mouse move or a call to Highlight() ends in setHighlighted(), which sets the colours that
 * CtlColor() hands to the painting. DrawControl() stands apart: it writes the text straight onto
 * the parent's context.
 */
#include "ui/util/controls/Cstatbk.h"

#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

IMPLEMENT_DYNAMIC(Cstatbk, CStatic)
BEGIN_MESSAGE_MAP(Cstatbk, CStatic)
  ON_WM_MOUSEMOVE()
  ON_WM_ERASEBKGND()
  ON_WM_CTLCOLOR_REFLECT()
  ON_WM_SYSCOLORCHANGE()
END_MESSAGE_MAP()

void Cstatbk::setColours() {
  ground_.CreateSolidBrush(isHighlighted_ ? GetSysColor(COLOR_HIGHLIGHT) : kGround);
  textColour_ = GetSysColor(isHighlighted_ ? COLOR_HIGHLIGHTTEXT : COLOR_MENUTEXT);
}

void Cstatbk::setHighlighted(bool isHighlighted) {
  // An unchanged state ends here, so repeated calls cause no repainting.
  if (std::exchange(isHighlighted_, isHighlighted) == isHighlighted) return;
  setColours();
  Invalidate();
}

BOOL Cstatbk::Highlight() {
  CString text;
  GetWindowText(text);
  if (GetStyle() & WS_DISABLED || text == emptyText_ || number_ == -1) return FALSE;
  setHighlighted(true);
  return TRUE;
}

void Cstatbk::Unhighlight() {
  ::ReleaseCapture();
  setHighlighted(false);
}

BOOL Cstatbk::HitTest(CPoint point) const {
  CRect area;
  GetClientRect(area);
  return area.PtInRect(point);
}

void Cstatbk::OnMouseMove(UINT, CPoint point) {
  if (HitTest(point) && !isHighlighted_) {
    // Capture brings moves outside the item here as well; without it the item would not learn that
    // the mouse has left, and would stay highlighted.
    SetCapture();
    setHighlighted(true);
    if (told_) ::PostMessageA(told_, WM_COMMAND, kEntered, number_);
  } else if (!HitTest(point) && isHighlighted_) {
    Unhighlight();
  }
  Default();
}

HBRUSH Cstatbk::CtlColor(CDC* dc, UINT kind) {
  if (kind == CTLCOLOR_STATIC) {
    dc->SetTextColor(textColour_);
    dc->SetBkMode(TRANSPARENT);
  }
  return ground_;
}

void Cstatbk::OnSysColorChange() {
  setColours();
  Invalidate();
}

void Cstatbk::DrawControl(CDC* dc) {
  CString text;
  GetWindowText(text);
  const int mode = dc->SetBkMode(TRANSPARENT);
  const COLORREF colour =
      dc->SetTextColor(GetSysColor(GetStyle() & WS_DISABLED ? COLOR_BTNSHADOW : COLOR_MENUTEXT));
  dc->DrawText(text, placeInParent(*this), DT_VCENTER | DT_SINGLELINE);
  dc->SetTextColor(colour);
  dc->SetBkMode(mode);
  dc->SelectStockObject(BLACK_PEN);
}

}  // namespace kiv
