#include "ui/util/links/CGUILink.h"

#include <algorithm>

#include "ui/util/controls/handCursor.h"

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

void CGUILink::Initialize(UINT normal, UINT hover, UINT pressed, COLORREF transparent, COLORREF) {
  initialize({normal, transparent}, {hover, transparent}, {pressed, transparent}, false);
  hasHoverLook_ = hasPressedLook_ = true;
}
void CGUILink::Initialize(UINT normal, UINT pressed, COLORREF transparent, COLORREF) {
  initialize({normal, transparent}, {}, {pressed, transparent}, false);
  hasHoverLook_ = false;
  hasPressedLook_ = true;
}
void CGUILink::Initialize(UINT normal, COLORREF transparent) {
  initialize({normal, transparent}, {}, {}, false);
  hasHoverLook_ = hasPressedLook_ = false;
}

void CGUILink::SetDisabledBitmap(UINT id, COLORREF transparent, COLORREF text) {
  load(kDisabled, {id, transparent}, nullptr);
  disabledColour_ = text;
}

void CGUILink::SetFont(CGUIFont* font) {
  font_.SetHeight(font->GetHeight());
  font_.SetBold(font->GetBold());
}

// ---- mouse and keyboard -------------------------------------------------------------------------------------

CRect CGUILink::captionForMouse() {
  CString text;
  GetWindowText(text);
  CSize size = CClientDC(this).GetTextExtent(text);
  if (text.IsEmpty()) return {};
  if (format_ & DT_WORDBREAK) {
    const int lines = std::max<int>(place_.Height() / size.cy, 1);
    size = {(size.cx + lines - 1) / lines, size.cy * lines};
  }
  int left = 0;
  if (textStart_)
    left = textStart_->x;
  else if (format_ & DT_RIGHT)
    left = place_.Width() - size.cx;
  else if (format_ & DT_CENTER)
    left = (place_.Width() - size.cx) / 2;
  return {CPoint(left, (place_.Height() - size.cy) / 2), size};
}

BOOL CGUILink::HitTest(CPoint point) {
  const HRGN opaque = region(kNormal);
  return (opaque && ::PtInRegion(opaque, point.x, point.y)) || captionForMouse().PtInRect(point);
}

void CGUILink::CheckHover(CPoint point) {
  if (HitTest(point)) {
    ::SetCursor(handCursor());
    capture();
    if (!isPressed()) setHovering(true);
  } else {
    letGo();
    setPress(kUp);
    setHovering(false);
  }
}

void CGUILink::OnMouseMove(UINT, CPoint point) {
  if (!isTracked_) {
    TRACKMOUSEEVENT request{sizeof request, TME_LEAVE, m_hWnd, 0};
    isTracked_ = ::TrackMouseEvent(&request);
  }
  if (hasHoverLook_)
    CheckHover(point);
  else
    setPress(kUp);
  Default();
}

void CGUILink::OnLButtonUp(UINT, CPoint point) {
  setPress(kUp);
  if (!HitTest(point) && hasPressedLook_) return letGo();
  if (!passOn()) return;
  letGo();
  if (hasHoverLook_) CheckHover(point);
  if (!isTracked_) KillMouseTracking();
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

CRect CGUILink::captionPlace() const {
  CRect place = place_;
  if (textStart_) {
    place.left += textStart_->x;
    place.top += textStart_->y;
  } else if (HRGN opaque = region(isPressed() && region(kPressed) ? kPressed : kNormal)) {
    CRect picture;
    ::GetRgnBox(opaque, picture);
    place.left += picture.right;
  }
  if (isPressed()) place.left += pressedOffset_.x, place.top += pressedOffset_.y;
  return place;
}

void CGUILink::drawCaption(CDC* dc, COLORREF colour) {
  const DWORD style = GetExStyle();
  if (style & WS_EX_RIGHT) format_ |= DT_RIGHT;
  if (style & WS_EX_RTLREADING) format_ |= DT_RTLREADING;

  CString text;
  GetWindowText(text);
  CRect place = captionPlace();
  const int mode = dc->SetBkMode(TRANSPARENT);
  dc->SetTextColor(colour);
  dc->DrawText(text, place, format_);
  if (hasFocus()) {
    const int width = dc->GetTextExtent(text).cx;
    if (format_ & DT_RIGHT) {
      place.left = place.right - width - 2;
    } else if (format_ & DT_CENTER) {
      place.left = place.CenterPoint().x - width / 2 - 2;
      place.right = place.left + width + 4;
    } else if (!(format_ & DT_WORDBREAK)) {
      place.right = place.left + width + 2;
    }
    dc->DrawFocusRect(place);
  }
  dc->SetBkMode(mode);
}

}  // namespace kiv
