/*
 * Turns mouse movements and clicks on a picture button into those of a link, and works out where
 * its caption stands. Initialize() sets which looks exist, and these flags steer the mouse code:
 * OnMouseMove() goes through CheckHover() only with a hover picture, and release() asks for a
 * pressed one. HitTest() decides for both whether the mouse is on the link.
 */
#include "ui/util/links/LinkButton.h"

#include <algorithm>

#include "ui/util/controls/handCursor.h"

namespace kiv {

template <class Button>
void LinkButton<Button>::Initialize(UINT normal, UINT hover, UINT pressed, COLORREF transparent, COLORREF) {
  this->initialize({normal, transparent}, {hover, transparent}, {pressed, transparent}, false);
  hasHoverLook_ = hasPressedLook_ = true;
}
template <class Button>
void LinkButton<Button>::Initialize(UINT normal, UINT pressed, COLORREF transparent, COLORREF) {
  this->initialize({normal, transparent}, {}, {pressed, transparent}, false);
  hasHoverLook_ = false;
  hasPressedLook_ = true;
}
template <class Button>
void LinkButton<Button>::Initialize(UINT normal, COLORREF transparent) {
  this->initialize({normal, transparent}, {}, {}, false);
  hasHoverLook_ = hasPressedLook_ = false;
}

// ---- mouse --------------------------------------------------------------------------------------------------

template <class Button>
BOOL LinkButton<Button>::HitTest(CPoint point) {
  // The normal picture's region counts even while another picture shows, so the sensitive area
  // stays the same when the look changes.
  const HRGN opaque = this->region(Button::kNormal);
  return (opaque && ::PtInRegion(opaque, point.x, point.y)) || captionForMouse().PtInRect(point);
}

template <class Button>
void LinkButton<Button>::CheckHover(CPoint point) {
  if (HitTest(point)) {
    ::SetCursor(handCursor());
    this->capture();
    // A pressed link keeps its pressed look while the mouse moves over it.
    if (!this->isPressed()) this->setHovering(true);
  } else {
    this->letGo();
    this->setPress(Button::kUp);
    this->setHovering(false);
  }
}

template <class Button>
void LinkButton<Button>::OnMouseMove(UINT, CPoint point) {
  if (hasHoverLook_)
    CheckHover(point);
  else
    this->setPress(Button::kUp);
  this->Default();
}

template <class Button>
bool LinkButton<Button>::release(CPoint point) {
  this->setPress(Button::kUp);
  // With a pressed picture, letting go of the button away from the link cancels the click.
  if (!HitTest(point) && hasPressedLook_) {
    this->letGo();
    return false;
  }
  // After false the window may be gone, so nothing of this object may be touched any more.
  if (!this->passOn()) return false;
  this->letGo();
  if (hasHoverLook_) CheckHover(point);
  return true;
}

// ---- caption ------------------------------------------------------------------------------------------------

template <class Button>
CRect LinkButton<Button>::captionForMouse() {
  CString text;
  this->GetWindowText(text);
  if (text.IsEmpty()) return {};
  CSize size = CClientDC(this).GetTextExtent(text);
  CRect room;
  this->GetClientRect(room);
  if (format_ & DT_WORDBREAK) {
    // At least one line, or a window lower than its text would divide by zero. A text 101 wide and
    // 16 high in a room 40 high gets 2 lines: 51 wide, 32 high.
    const int lines = std::max<int>(room.bottom / size.cy, 1);
    size = {(size.cx + lines - 1) / lines, size.cy * lines};
  }
  int left = 0;
  if (textStart_)
    left = textStart_->x;
  else if (format_ & DT_RIGHT)
    left = room.right - size.cx;
  else if (format_ & DT_CENTER)
    left = (room.right - size.cx) / 2;
  return {CPoint(left, (room.bottom - size.cy) / 2), size};
}

template <class Button>
UINT LinkButton<Button>::captionFormat() {
  // The flags stay in format_, so captionForMouse() follows the window's style too once this has
  // run.
  const DWORD style = this->GetExStyle();
  if (style & WS_EX_RIGHT) format_ |= DT_RIGHT;
  if (style & WS_EX_RTLREADING) format_ |= DT_RTLREADING;
  return format_;
}

template <class Button>
CPoint LinkButton<Button>::captionCorner(const CRect& link) const {
  CPoint corner = link.TopLeft();
  if (this->isPressed()) corner = corner + this->pressedOffset_;
  if (textStart_) return corner + *textStart_;
  const HRGN pressed = this->isPressed() ? this->region(Button::kPressed) : nullptr;
  CRect picture;
  // The right edge of the opaque pixels is where the caption begins: with a picture opaque up to x
  // = 32 and a link at 100,50 that is 132,50, plus the offset while pressed.
  if (HRGN opaque = pressed ? pressed : this->region(Button::kNormal)) ::GetRgnBox(opaque, picture);
  return corner + CPoint(picture.right, 0);
}

void showHelp(UINT topic) {
  constexpr DWORD kFirstCommand = 0x10000;
  if (CWinApp* application = AfxGetApp()) application->WinHelp(kFirstCommand + topic);
}

// The bodies of the methods are in this source file, so a further kind of button needs its own
// line here.
template class LinkButton<CGUIButton>;
template class LinkButton<COwnButton>;

}  // namespace kiv
