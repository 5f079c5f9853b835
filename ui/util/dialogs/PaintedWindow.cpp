/*
 * Draws the pictures, buttons and links of a window together with its white ground. The setters
 * bind a control by its number and fill it; PaintedWindow then offers each message to handle
 * before its base sees it. Erasing the ground is what paints the controls, and the palette
 * messages keep the same colours realized for it.
 */
#include "ui/util/dialogs/PaintedWindow.h"

#include "ui/util/dialogs/realizePalette.h"
#include "ui/util/links/CMemDC.h"

namespace kiv {

// ---- controls -----------------------------------------------------------------------------------------------

void PaintedControls::setPicture(int control, UINT picture, CTransStaticBmp::Position position) {
  bind(pictures_, control).Initialize(picture, kTransparent, position);
}

// label binds the control at its first use, which has to happen before a text can be set.
transbkstatic& PaintedControls::setLabel(int control, const CString& text, bool isBold) {
  transbkstatic& shown = label(control);
  shown.SetWindowText(text);
  shown.SetBold(isBold);
  return shown;
}

CGUIButton& PaintedControls::setButton(int control, const CString& text, UINT picture, UINT pressed) {
  CGUIButton& button = bind(buttons_, control);
  button.SetMapSystemColors(TRUE);
  button.Initialize(picture, pressed, kTransparent, 0);
  button.SetWindowText(text);
  return button;
}

CGUIUrlLink& PaintedControls::setLink(int control, const CString& text, UINT picture, int textStart) {
  CGUIUrlLink& shown = link(control);
  shown.Initialize(picture, picture, picture, kTransparent, RGB(255, 255, 255));
  shown.SetTextStart(textStart, 0);
  shown.SetWindowText(text);
  return shown;
}

// ---- painting -----------------------------------------------------------------------------------------------

std::optional<LRESULT> PaintedControls::handle(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_ERASEBKGND:
      paintGround(reinterpret_cast<HDC>(wParam));
      return 0;
    case WM_CTLCOLOREDIT:
    case WM_CTLCOLORLISTBOX:
    case WM_CTLCOLORBTN:
    case WM_CTLCOLORSTATIC:
      // A stock brush, which nobody has to delete.
      return reinterpret_cast<LRESULT>(GetStockObject(WHITE_BRUSH));
    case WM_DRAWITEM:
      // Only prepares the item's DC; the drawing itself is left to the base.
      usePalette(*CDC::FromHandle(reinterpret_cast<DRAWITEMSTRUCT*>(lParam)->hDC), colours_);
      return {};
    case WM_SYSCOLORCHANGE:
      realizePalette(window_, colours_);
      return {};
    case WM_PALETTECHANGED:
      // This window's own realizing sends the message as well, and answering that with another one
      // could go on without end.
      if (reinterpret_cast<HWND>(wParam) != window_.m_hWnd) realizePalette(window_, colours_);
      return 0;
    case WM_QUERYNEWPALETTE:
      realizePalette(window_, colours_);
      return TRUE;
    default:
      return {};
  }
}

void PaintedControls::paintGround(HDC target) {
  // Ground and controls are put together in memory, so that the white does not flash up before
  // them.
  CMemDC memory(CDC::FromHandle(target));
  usePalette(memory, colours_);
  CRect area;
  window_.GetClientRect(area);
  memory.FillSolidRect(area, RGB(255, 255, 255));
  paint(memory);
}

// Pictures lie under buttons and buttons under links, whichever was set first; within a kind the
// lower control number is drawn first. Labels are not drawn here.
void PaintedControls::paint(CDC& dc) {
  for (auto& [id, picture] : pictures_) picture.DrawBmp(&dc);
  for (auto& [id, button] : buttons_) button.DrawButton(&dc);
  for (auto& [id, link] : links_) link.DrawButton(&dc);
}

}  // namespace kiv
