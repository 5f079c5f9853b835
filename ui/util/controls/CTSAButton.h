#pragma once
#include <optional>

#include "ui/util/controls/COwnButton.h"
#include "ui/util/controls/CTsaTip.h"

namespace kiv {

/// A tab of the status centre: it stays down from the press on, until its owner raises it, and reports the press at
/// once. It can have a tip, which is seen always or while the mouse is there, and then counts as a part of the button.
class CTSAButton : public COwnButton {
  DECLARE_DYNAMIC(CTSAButton)
public:
  /// Both windows must exist.
  void SetToolTip(CWnd* parent, const CString& text, DWORD textColour, DWORD groundColour,
                  DWORD borderColour);
  /// From the button's corner on; else it is at the right, near the top. Does nothing before the button has a window.
  void SetToolTipLocation(int x, int y);
  /// Whether the tip is to be seen always. These three decide it.
  void ShowTipset(BOOL always);
  void RaiseButton(BOOL showsTip);
  /// The button shows it from the next repaint on.
  void LowerButton(BOOL showsTip);
  /// Tips stay when the mouse has left.
  void SetAllToolTipsDown(BOOL stay) { tipStays_ = stay; }

  /// The hover picture, on a context of the parent.
  void InitializeHoverState(CDC* dc);
  /// The tip is clicked: reported twice, once as a press of the button.
  void ToolTipClicked(UINT flags, CPoint point);
  void ToolTipHovered(UINT, CPoint) {}

  void DrawItem(DRAWITEMSTRUCT* item) override;

protected:
  void OnLButtonDown(UINT flags, CPoint point);
  void OnLButtonDblClk(UINT flags, CPoint point) { OnLButtonDown(flags, point); }
  void OnMouseMove(UINT flags, CPoint point);
  void OnLButtonUp(UINT flags, CPoint point);
  void OnCaptureChanged(CWnd* window);
  DECLARE_MESSAGE_MAP()

private:
  /// Of the button's own coordinates.
  bool isOnTip(CPoint point) const;
  void follow(CPoint point);
  void report();
  void showTip();
  void hideTip();
  /// The mouse has left the button.
  void hideHoverTip();

  CTsaTip tip_;
  std::optional<CPoint> tipOffset_;
  BOOL showsTipAlways_ = TRUE;
  BOOL tipStays_ = FALSE;
};

}  // namespace kiv
