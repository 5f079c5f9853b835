#include "ui/util/controls/PictureButton.h"

#include <utility>

namespace kiv {

template <class Base>
BOOL PictureButton<Base>::HitTest(CPoint point) {
  if (HRGN opaque = region(kNormal)) return ::PtInRegion(opaque, point.x, point.y);
  CRect all;
  this->GetClientRect(all);
  return all.PtInRect(point);
}

// ---- pictures -----------------------------------------------------------------------------------------------

template <class Base>
void PictureButton<Base>::initialize(Source normal, Source hover, Source pressed, bool stretches,
                                     HINSTANCE module) {
  this->ModifyStyle(0, BS_OWNERDRAW);
  const CRect place = placeInParent(*this);
  const CRect* size = stretches ? &place : nullptr;
  load(kNormal, normal, size, module);
  load(kHover, hover, size, module);
  load(kPressed, pressed, size, module);
}

template <class Base>
void PictureButton<Base>::Initialize(UINT normal, UINT hover, UINT pressed, COLORREF transparent,
                                     COLORREF text) {
  textColour_ = text;
  initialize({normal, transparent}, {hover}, {pressed}, true);
}
template <class Base>
void PictureButton<Base>::Initialize(UINT normal, UINT pressed, COLORREF, COLORREF text) {
  textColour_ = text;
  initialize({normal}, {}, {pressed}, true);
}
template <class Base>
void PictureButton<Base>::Initialize(UINT normal, COLORREF transparent) {
  initialize({normal, transparent}, {}, {}, true);
}
template <class Base>
void PictureButton<Base>::InitializeNoStretch(UINT normal, UINT hover, UINT pressed, COLORREF transparent,
                                              COLORREF text) {
  textColour_ = text;
  initialize({normal, transparent}, {hover, transparent}, {pressed, transparent}, false);
}
template <class Base>
void PictureButton<Base>::InitializeNoStretch(UINT normal, COLORREF transparent) {
  initialize({normal, transparent}, {}, {}, false);
}

template <class Base>
void PictureButton<Base>::load(State state, Source source, const CRect* size, HINSTANCE module) {
  regions_[state] = nullptr;
  pictures_[state].reset();
  if (!source.id) return;
  auto picture = std::make_unique<CTransparentBmp>();
  picture->SetSaveBmp(keepsBackground_);
  picture->SetMapSystemColors(mapsColours_);
  regions_[state] = picture->LoadTransparent(module, source.id, source.transparent, size);
  if (regions_[state]) pictures_[state] = std::move(picture);
}

// ---- steps of the mouse -------------------------------------------------------------------------------------

template <class Base>
void PictureButton<Base>::setHovering(bool isHovering, bool redraws) {
  if (std::exchange(isHovering_, isHovering) != isHovering && redraws) redraw();
}

template <class Base>
void PictureButton<Base>::setPress(Press press) {
  const bool wasPressed = isPressed();
  press_ = press;
  if (isPressed() != wasPressed) redraw();
}

template <class Base>
void PictureButton<Base>::capture() {
  if (!std::exchange(isCaptured_, true)) this->SetCapture();
}

template <class Base>
void PictureButton<Base>::letGo() {
  isCaptured_ = false;
  if (::GetCapture() == this->m_hWnd) ::ReleaseCapture();
}

template <class Base>
void PictureButton<Base>::track(CPoint point) {
  const bool isInside = HitTest(point);
  if (!picture(kHover)) {
    if (isCaptured_ && press_ != kLowered) setPress(isInside ? kHeld : kUp);
  } else if (isInside) {
    capture();
    if (!isPressed()) setHovering(true);
  } else {
    if (isCaptured_ && press_ == kHeld) setPress(kUp);
    if (!isPressed()) setHovering(false);
    letGo();
  }
}

template <class Base>
bool PictureButton<Base>::passOn() {
  const HWND window = this->m_hWnd;
  this->Default();
  return ::IsWindow(window);
}

// ---- handlers -----------------------------------------------------------------------------------------------

template <class Base>
void PictureButton<Base>::OnLButtonDown(UINT, CPoint point) {
  if (!HitTest(point)) return;
  if (!isPressed()) setPress(kHeld);
  capture();
  this->Default();
}

template <class Base>
void PictureButton<Base>::OnMouseMove(UINT, CPoint point) {
  track(point);
  this->Default();
}

template <class Base>
void PictureButton<Base>::OnLButtonUp(UINT, CPoint point) {
  setPress(kUp);
  if (!HitTest(point) && picture(kPressed)) return letGo();
  isCaptured_ = false;  // the window lets go of the mouse by itself, before it reports the click
  setHovering(picture(kHover) && !isHovering_);
  if (passOn()) letGo();
}

template <class Base>
void PictureButton<Base>::OnCaptureChanged(CWnd*) {
  this->Default();
  if (!std::exchange(isCaptured_, false)) return;
  if (press_ == kHeld) setPress(kUp);
  setHovering(false);
}

template <class Base>
void PictureButton<Base>::OnEnable(BOOL) {
  this->Default();
  redraw();
}

template <class Base>
void PictureButton<Base>::OnShowWindow(BOOL, UINT) {
  this->Default();
  redraw();
}

template <class Base>
LRESULT PictureButton<Base>::OnSetText(WPARAM, LPARAM) {
  CString before, after;
  this->GetWindowText(before);
  const LRESULT result = this->Default();
  this->GetWindowText(after);
  if (after != before) redraw();
  return result;
}

template class PictureButton<CStatic>;
template class PictureButton<CButton>;

}  // namespace kiv
