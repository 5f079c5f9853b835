/*
 * Ties a window to its control object and gives the behaviour that controls share. receive() makes
 * the object at WM_NCCREATE, keeps its address in the window's extra bytes and passes messages to
 * the virtual answer(), whose base version paints, keeps the font and leaves the rest to
 * DefWindowProcA(). A paint goes through draw(): first the paper that the parent wants, then the
 * control's own paint().
 */
#include "platform/gui/controls/Control.h"

namespace platform {

LRESULT Control::receive(Make make, HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  auto* control = reinterpret_cast<Control*>(GetWindowLongPtrA(window, 0));
  if (!control) {
    // Some messages, such as WM_GETMINMAXINFO, can come before WM_NCCREATE, when there is no
    // object yet.
    if (message != WM_NCCREATE) return DefWindowProcA(window, message, wParam, lParam);
    auto made = make();
    control = made.get();
    control->window_ = window;
    control->itself_ = std::move(made);
    SetWindowLongPtrA(window, 0, reinterpret_cast<LONG_PTR>(control));
    control->takeFrame();
  }
  // Holds the object when a handler destroys the window: the nested WM_NCDESTROY drops itself_,
  // yet the outer answer() still has to return through it.
  auto untilItReturns = control->itself_;
  if (message == WM_NCDESTROY) {
    SetWindowLongPtrA(window, 0, 0);
    control->itself_.reset();
  }
  return control->answer(message, wParam, lParam);
}

void Control::takeFrame() {
  if (frame() == Frame::kAsStyled) return;
  auto edges = static_cast<DWORD>(GetWindowLongA(window_, GWL_EXSTYLE));
  if (frame() == Frame::kOwn)
    edges &= ~(WS_EX_CLIENTEDGE | WS_EX_STATICEDGE);
  else if (has(WS_BORDER) || frame() == Frame::kAlwaysField)
    edges |= WS_EX_CLIENTEDGE;
  SetWindowLongA(window_, GWL_EXSTYLE, static_cast<LONG>(edges));
  // Without this the system would draw its thin line as well as the sunken edge or the control's
  // own.
  SetWindowLongA(window_, GWL_STYLE, static_cast<LONG>(style() & ~WS_BORDER));
}

LRESULT Control::answer(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_SETFONT:
      font_ = reinterpret_cast<HFONT>(wParam);
      if (LOWORD(static_cast<uintptr_t>(lParam))) repaint();
      return 0;
    case WM_GETFONT:
      return reinterpret_cast<LRESULT>(font_);
    case WM_ERASEBKGND:
      return TRUE;  // the paper comes with the paint
    case WM_PAINT: {
      PAINTSTRUCT record;
      if (HDC dc = BeginPaint(window_, &record)) draw(dc);
      EndPaint(window_, &record);
      return 0;
    }
    case WM_SETTEXT:
    case WM_ENABLE:
    case WM_SETFOCUS:
    case WM_KILLFOCUS: {
      LRESULT result = DefWindowProcA(window_, message, wParam, lParam);
      repaint();
      return result;
    }
  }
  return DefWindowProcA(window_, message, wParam, lParam);
}

void Control::draw(HDC dc) {
  RECT whole = area();
  HGDIOBJ oldFont = SelectObject(dc, font());
  if (HBRUSH paper = askPaper(dc)) layPaper(dc, whole, paper);
  paint(dc, whole);
  SelectObject(dc, oldFont);
}

void Control::layPaper(HDC dc, const RECT& area, HBRUSH paper) {
  FillRect(dc, &area, paper);
}

RECT Control::area() const {
  RECT area{};
  GetClientRect(window_, &area);
  return area;
}

std::string Control::text() const {
  std::string text(static_cast<size_t>(GetWindowTextLengthA(window_)), '\0');
  // The 1 more is for the closing zero, which falls on the string's own. The count copied then
  // sets the length.
  text.resize(static_cast<size_t>(GetWindowTextA(window_, text.data(), static_cast<int>(text.size()) + 1)));
  return text;
}

HBRUSH Control::askPaper(HDC dc) const {
  HWND asked = parent();
  if (!asked) return look::paper(dc, paperMessage());
  return reinterpret_cast<HBRUSH>(
      SendMessageA(asked, paperMessage(), reinterpret_cast<WPARAM>(dc), reinterpret_cast<LPARAM>(window_)));
}

void Control::repaintNow() const {
  repaint();
  UpdateWindow(window_);
}

void Control::report(WORD what) const {
  // Id 5 with code 1 makes 0x00010005. The DWORD keeps a code of 0x8000 or more from filling the
  // upper half of a 64-bit wParam with ones.
  SendMessageA(parent(), WM_COMMAND, static_cast<DWORD>(MAKELONG(static_cast<WORD>(id()), what)),
               reinterpret_cast<LPARAM>(window_));
}

}  // namespace platform
