/*
 * Follows the mouse over a link and paints picture and caption on the parent's context. A move
 * first asks for a leave message and then goes to the base class; leaving, losing the focus or
 * KillMouseTracking ends the hovering. Drawing uses the parent's coordinates in place_, which
 * therefore has to follow the window when it moves.
 */
#include "ui/util/links/CGUILink.h"

namespace kiv {

IMPLEMENT_DYNAMIC(CGUILink, CGUIButton)
IMPLEMENT_DYNAMIC(CGUIHelpLink, CGUILink)
IMPLEMENT_DYNAMIC(CGUIWizardLink, CGUILink)
BEGIN_MESSAGE_MAP(CGUILink, CGUIButton)
  ON_WM_MOUSEMOVE()
  ON_WM_LBUTTONUP()
  ON_WM_MOUSELEAVE()
  ON_WM_KILLFOCUS()
END_MESSAGE_MAP()

void CGUILink::SetDisabledBitmap(UINT id, COLORREF transparent, COLORREF text) {
  load(kDisabled, {id, transparent}, nullptr);
  disabledColour_ = text;
}

void CGUILink::SetFont(CGUIFont* font) {
  font_.SetHeight(font->GetHeight());
  font_.SetBold(font->GetBold());
}

// ---- mouse and keyboard -------------------------------------------------------------------------------------

void CGUILink::OnMouseMove(UINT flags, CPoint point) {
  // One request brings one WM_MOUSELEAVE, so a new one is made only after OnMouseLeave has cleared
  // the flag.
  if (!isTracked_) {
    TRACKMOUSEEVENT request{sizeof request, TME_LEAVE, m_hWnd, 0};
    isTracked_ = ::TrackMouseEvent(&request);
  }
  LinkButton::OnMouseMove(flags, point);
}

void CGUILink::OnLButtonUp(UINT, CPoint point) {
  // Without a pending request no WM_MOUSELEAVE would end the hovering, so it is ended here.
  if (release(point) && !isTracked_) KillMouseTracking();
}

void CGUILink::OnMouseLeave() {
  isTracked_ = false;
  setHovering(false);
}

void CGUILink::KillMouseTracking() {
  letGo();
  OnMouseLeave();
  ::SetCursor(::LoadCursorA(nullptr, IDC_ARROW));
}

void CGUILink::OnKillFocus(CWnd*) {
  Default();
  setPress(kUp);
  setHovering(false);
}

// ---- drawing ------------------------------------------------------------------------------------------------

void CGUILink::draw(CDC* dc, COLORREF caption) {
  if (!IsWindowVisible()) return;
  const CPoint corner = place_.TopLeft() + (isPressed() ? pressedOffset_ : CPoint());
  if (CTransparentBmp* picture = shown()) picture->TransBlt(dc, corner.x, corner.y, 0, 0);
  dc->SelectObject(font_.GetFont());
  drawCaption(dc, caption);
  dc->SelectStockObject(DEFAULT_GUI_FONT);
}

void CGUILink::drawCaption(CDC* dc, COLORREF colour) {
  CString text;
  GetWindowText(text);
  const UINT format = captionFormat();
  CRect place(captionCorner(place_), place_.BottomRight());
  const int mode = dc->SetBkMode(TRANSPARENT);
  dc->SetTextColor(colour);
  dc->DrawText(text, place, format);
  if (hasFocus()) {
    const int width = dc->GetTextExtent(text).cx;
    // With a caption 50 wide in a place from 100 to 200 the frame runs from 148 to 200 when
    // right-aligned, from 123 to 177 when centred and from 98 to 152 otherwise. A wrapped caption
    // is framed over its whole place.
    if (format & DT_RIGHT) {
      place.left = place.right - width - 2;
    } else if (format & DT_CENTER) {
      place.left = place.CenterPoint().x - width / 2 - 2;
      place.right = place.left + width + 4;
    } else if (!(format & DT_WORDBREAK)) {
      place.left -= 2;
      place.right = place.left + width + 4;
    }
    dc->DrawFocusRect(place);
  }
  dc->SetBkMode(mode);
}

}  // namespace kiv
