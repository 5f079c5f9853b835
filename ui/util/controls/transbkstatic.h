#pragma once
#include "ui/util/controls/TransparentLabel.h"

namespace kiv {

/// A text on its parent's ground, for a STATIC. It is read from right to left where the user's language is.
class transbkstatic : public TransparentLabel<CStatic> {
  DECLARE_DYNAMIC(transbkstatic)
public:
  /// The ground of the letters alone.
  void SetFillTextBKColor(COLORREF colour) { letterGround_ = colour, fillsLetters_ = TRUE; }
  void SetFillTextBK(BOOL fills) { fillsLetters_ = fills; }
  /// Who drags the label moves the window. The mouse reaches it only with SS_NOTIFY.
  void AllowParentMove() { movesParent_ = true; }

protected:
  void prepare(CDC& dc) override;
  void OnLButtonDown(UINT flags, CPoint point);
  DECLARE_MESSAGE_MAP()

private:
  COLORREF letterGround_ = RGB(255, 255, 255);
  BOOL fillsLetters_ = FALSE;
  bool movesParent_ = false;
  bool isLanguageKnown_ = false;
};

}  // namespace kiv
