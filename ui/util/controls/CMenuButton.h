#pragma once
#include "ui/util/controls/CGUIFont.h"
#include "ui/util/controls/COwnButton.h"

namespace kiv {

/// A flat button that looks like an entry of a menu, with a small arrow. Its pictures only say where it can be clicked:
/// it covers all of its ground, in a colour for each state.
class CMenuButton : public COwnButton {
  DECLARE_DYNAMIC(CMenuButton)
public:
  /// 1: the arrow points down; any other: up. Until it is set, hovering changes nothing.
  void SetArrowPos(int position) { arrow_ = position; }
  /// Whether it has an edge while nothing happens.
  void SetUpBorder(BOOL hasBorder) { hasBorder_ = hasBorder; }
  void SetUpColor(COLORREF colour) { raisedColour_ = colour; }
  /// Under the mouse, or with the focus.
  void SetHoverColor(COLORREF colour) { hoverColour_ = colour; }
  void SetDownColor(COLORREF colour) { pressedColour_ = colour; }

  /// Its menu is open. Shows from the next repaint on.
  void LowerButton(int = 0) { isOpen_ = true; }
  void RaiseButton(int = 0);

  void DrawItem(DRAWITEMSTRUCT* item) override;

protected:
  void redraw() override { Invalidate(); }
  LRESULT OnMouseActivate(WPARAM window, LPARAM what);
  void OnMouseMove(UINT flags, CPoint point);
  void OnLButtonUp(UINT flags, CPoint point);
  void OnSetFocus(CWnd* before);
  void OnKillFocus(CWnd* next);
  DECLARE_MESSAGE_MAP()

private:
  void drawGround(CDC* dc, const CRect& area);
  void drawArrow(CDC* dc, const CRect& area, int textWidth);

  int arrow_ = 0;
  BOOL hasBorder_ = TRUE;
  COLORREF raisedColour_ = GetSysColor(COLOR_BTNFACE);
  COLORREF hoverColour_ = GetSysColor(COLOR_BTNFACE);
  COLORREF pressedColour_ = GetSysColor(COLOR_INFOBK);
  CGUIFont font_;
  bool isOpen_ = false;
  bool showsFocus_ = false;  // not after a click
};

}  // namespace kiv
