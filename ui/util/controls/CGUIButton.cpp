/*
 * Draws a picture and a caption on a context that the caller passes, at places measured in the
 * parent window. shown() picks the picture from the enabled, pressed and hovering state, and
 * drawCaption lays the text over it. The mouse and owner-draw handlers draw no picture or text
 * themselves; they set the pointer or ask for a redraw. initialize has to run first, since it sets
 * both rectangles.
 */
#include "ui/util/controls/CGUIButton.h"

#include "ui/util/controls/handCursor.h"

namespace kiv {

IMPLEMENT_DYNAMIC(CGUIButton, CStatic)
BEGIN_MESSAGE_MAP(CGUIButton, CStatic)
  ON_PICTURE_BUTTON()
END_MESSAGE_MAP()

// ---- pictures -----------------------------------------------------------------------------------------------

void CGUIButton::initialize(Source normal, Source hover, Source pressed, bool stretches, HINSTANCE module) {
  // A text rectangle set before this is overwritten, so SetTextRect belongs after Initialize.
  place_ = textPlace_ = placeInParent(*this);
  PictureButton::initialize(normal, hover, pressed, stretches, module);
}

void CGUIButton::Initialize(HINSTANCE module, UINT normal, UINT pressed, COLORREF, COLORREF text) {
  textColour_ = text;
  initialize({normal}, {}, {pressed}, true, module);
}

void CGUIButton::SetDisabledBitmap(UINT id, COLORREF transparent) {
  load(kDisabled, {id, transparent}, &place_);
}

// Reaches just the pictures loaded so far, so call it after Initialize; the disabled picture is
// left as it is.
void CGUIButton::SetOverlap(int overlaps) {
  for (State state : {kNormal, kHover, kPressed})
    if (picture(state)) picture(state)->SetOverlap(overlaps);
}

// ---- mouse and keyboard -------------------------------------------------------------------------------------

void CGUIButton::OnMouseMove(UINT flags, CPoint point) {
  if (hasHand_) ::SetCursor(handCursor());
  PictureButton::OnMouseMove(flags, point);
}

void CGUIButton::DrawItem(DRAWITEMSTRUCT* item) {
  if (item->itemAction & (ODA_SELECT | ODA_FOCUS)) redraw();
}

// ---- drawing ------------------------------------------------------------------------------------------------

CTransparentBmp* CGUIButton::shown() const {
  // Disabled outranks pressed, and pressed outranks hover. A state without its own picture falls
  // through: with no hover picture, hovering shows the normal one.
  if (picture(kDisabled) && !IsWindowEnabled()) return picture(kDisabled);
  if (picture(kPressed) && isPressed()) return picture(kPressed);
  if (picture(kHover) && isHovering()) return picture(kHover);
  return picture(kNormal);
}

void CGUIButton::DrawButton(CPaintDC* dc) {
  if (CTransparentBmp* picture = shown()) picture->SetBkgnd(dc, &place_);
  // The cast selects the other overload; without it this method would call itself without end.
  DrawButton(static_cast<CDC*>(dc));
}

void CGUIButton::DrawButton(CDC* dc) {
  if (!IsWindowVisible()) return;
  if (CTransparentBmp* picture = shown()) picture->TransBlt(dc, place_.left, place_.top, 0, 0);
  dc->SelectObject(font_.GetFont());
  drawCaption(dc);
  dc->SelectStockObject(DEFAULT_GUI_FONT);
}

void CGUIButton::drawCaption(CDC* dc) {
  CString text;
  GetWindowText(text);
  const CPoint moved = isPressed() ? pressedOffset_ : CPoint();
  const int mode = dc->SetBkMode(TRANSPARENT);
  // Zero stands for "no colour chosen", so RGB(0, 0, 0) also gives the system's button text
  // colour.
  dc->SetTextColor(!IsWindowEnabled() ? GetSysColor(COLOR_GRAYTEXT)
                   : textColour_      ? textColour_
                                      : GetSysColor(COLOR_BTNTEXT));
  CRect place = textPlace_ + moved;
  dc->DrawText(text, place, DT_SINGLELINE | DT_CENTER | DT_VCENTER);
  if (hasFocus() && GetStyle() & WS_TABSTOP) {
    if (text.IsEmpty()) {
      place.DeflateRect(3, 3, 7, 7);
    } else {
      const CPoint middle = place.CenterPoint();
      const CSize half(dc->GetTextExtent(text).cx / 2, dc->GetTextExtent(text).cy / 2);
      // A text of 40 by 13 centred on (100, 50) has halves 20 and 6, so the frame is 79, 43, 122,
      // 57.
      place = {middle.x - half.cx - 1, middle.y - half.cy - 1, middle.x + half.cx + 2,
               middle.y + half.cy + 1};
    }
    dc->DrawFocusRect(place);
  }
  dc->SetBkMode(mode);
}

}  // namespace kiv
