#include "ui/util/controls/CTSAButton.h"

namespace kiv {

IMPLEMENT_DYNAMIC(CTSAButton, COwnButton)
BEGIN_MESSAGE_MAP(CTSAButton, COwnButton)
  ON_WM_LBUTTONDOWN()
  ON_WM_LBUTTONDBLCLK()
  ON_WM_MOUSEMOVE()
  ON_WM_LBUTTONUP()
  ON_WM_CAPTURECHANGED()
END_MESSAGE_MAP()

// ---- the tip ------------------------------------------------------------------------------------------------

void CTSAButton::SetToolTip(CWnd* parent, const CString& text, DWORD textColour, DWORD groundColour,
                            DWORD borderColour) {
  tip_.Create(parent, text, textColour, groundColour, borderColour, this);
}

void CTSAButton::SetToolTipLocation(int x, int y) {
  if (m_hWnd) tipOffset_ = {x, y};
}

void CTSAButton::showTip() {
  if (!tip_) return;
  CRect place;
  GetWindowRect(place);
  const CPoint beside(place.Width() * 85 / 100, place.Height() / 10);
  tip_.Show(place.TopLeft() + tipOffset_.value_or(beside));
}

void CTSAButton::hideTip() {
  if (tip_) tip_.Hide();
}

void CTSAButton::hideHoverTip() {
  if (!showsTipAlways_ && !tipStays_) hideTip();
}

void CTSAButton::ShowTipset(BOOL always) {
  showsTipAlways_ = always;
  always ? showTip() : hideTip();
}

void CTSAButton::RaiseButton(BOOL showsTip) {
  COwnButton::RaiseButton();
  ShowTipset(showsTip);
}

void CTSAButton::LowerButton(BOOL showsTip) {
  showsTipAlways_ = showsTip;
  if (!showsTip) hideTip();
  COwnButton::LowerButton();
}

bool CTSAButton::isOnTip(CPoint point) const {
  if (!tip_ || !tip_.IsWindowVisible()) return false;
  CRect place;
  tip_.GetWindowRect(place);
  ClientToScreen(&point);
  return place.PtInRect(point);
}

void CTSAButton::ToolTipClicked(UINT flags, CPoint) {
  CRect area;
  GetClientRect(area);
  const HWND window = m_hWnd;
  OnLButtonDown(flags, area.CenterPoint());
  if (::IsWindow(window)) report();
}

// ---- mouse --------------------------------------------------------------------------------------------------

void CTSAButton::report() {
  GetParent()->SendMessage(WM_COMMAND, static_cast<WPARAM>(GetDlgCtrlID()), reinterpret_cast<LPARAM>(m_hWnd));
}

void CTSAButton::OnLButtonDown(UINT, CPoint point) {
  if (!HitTest(point)) return;
  setPress(kLowered);
  capture();
  report();
}

void CTSAButton::follow(CPoint point) {
  if (!picture(kHover)) return;
  if (HitTest(point) || isOnTip(point)) {
    capture();
    if (isHovering() || isPressed()) return;
    if (!showsTipAlways_) showTip();
    setHovering(true);
  } else {
    letGo();
    if (isPressed()) return;
    if (isHovering()) hideHoverTip();
    setHovering(false);
  }
}

void CTSAButton::OnMouseMove(UINT, CPoint point) {
  follow(point);
  Default();
}

void CTSAButton::OnLButtonUp(UINT, CPoint point) {
  if (!HitTest(point) && !isOnTip(point)) return letGo();
  if (!passOn()) return;
  letGo();
  follow(point);
}

void CTSAButton::OnCaptureChanged(CWnd* window) {
  const bool wasHovering = isHovering();
  COwnButton::OnCaptureChanged(window);
  if (wasHovering && !isHovering()) hideHoverTip();
}

// ---- drawing ------------------------------------------------------------------------------------------------

void CTSAButton::InitializeHoverState(CDC* dc) {
  const CPoint corner = placeInParent(*this).TopLeft();
  if (picture(kHover)) picture(kHover)->TransBlt(dc, corner.x, corner.y, 0, 0);
}

void CTSAButton::DrawItem(DRAWITEMSTRUCT* item) {
  if (!(item->itemAction & ODA_DRAWENTIRE)) return redraw();
  CDC* dc = CDC::FromHandle(item->hDC);
  const CRect area(item->rcItem);
  const bool isHot = ::GetFocus() == m_hWnd || isHovering();
  CTransparentBmp* shown = picture(isPressed() ? kPressed : isHot ? kHover : kNormal);
  if (!shown) shown = picture(kNormal);
  if (shown) shown->TransBlt(dc, area.left, area.top, 0, 0);
  if (showsTipAlways_) showTip();
  drawCaption(dc, area);
}

}  // namespace kiv
