#pragma once
#include "ui/util/controls/PictureButton.h"

namespace kiv {

/// A picture button that paints itself. What shows through its picture is the parent's ground, so each change repaints
/// that, too.
class COwnButton : public PictureButton<CButton> {
  DECLARE_DYNAMIC(COwnButton)
public:
  COwnButton();

  using PictureButton::InitializeNoStretch;
  void InitializeNoStretch(UINT normal, UINT pressed, COLORREF transparent, COLORREF text);
  void SetDisabledBitmap(UINT id, COLORREF transparent);

  void RaiseButton();
  /// Shows from the next repaint on.
  void LowerButton() { lower(); }
  /// The mouse no longer presses the button: its owner raises and lowers it at each click.
  void SetToggleMode(BOOL isToggle) { isToggle_ = isToggle; }

  /// 8 points.
  void SetTextBold();
  /// 9 points.
  void SetTextUnderline();
  /// In tenths of a point.
  void SetTextSize(int height);
  static void ChangeTextColor(HDC dc, COLORREF colour) { ::SetTextColor(dc, colour); }

  /// No picture of these buttons keeps its background.
  void SetBacks() {}
  /// Whether nothing but the button and its parent can be seen at the corners and in the middle of the upper and lower
  /// edges.
  bool CheckTransRec(const CRect& onScreen) const;

  void DrawItem(DRAWITEMSTRUCT* item) override;

protected:
  void OnLButtonDown(UINT flags, CPoint point);
  void OnLButtonDblClk(UINT flags, CPoint point) { OnLButtonDown(flags, point); }
  void OnMouseMove(UINT flags, CPoint point);
  void OnLButtonUp(UINT flags, CPoint point);
  DECLARE_MESSAGE_MAP()

  /// Makes the window a visible one, too.
  void initialize(Source normal, Source hover, Source pressed, bool stretches,
                  HINSTANCE module = nullptr) override;

  /// In the middle of the area.
  void drawCaption(CDC* dc, CRect area);

  CTransparentBmp* shown(UINT state) const;

  CFont font_;

private:
  /// For buttons that do not show the focus by a picture.
  void drawFocus(CDC* dc);
  void changeFont(int leastHeight, void (*change)(LOGFONTA&));

  bool isToggle_ = false;
};

}  // namespace kiv
