#pragma once
#include <optional>

#include "ui/util/controls/CGUIFont.h"

namespace kiv {

/// What transbkstatic and TransStaticEdit share: a text on its parent's ground. Only the parent can take an old text
/// away again, so a label that is to show another one first lets the parent paint (RedrawUnder). The setters of colour
/// and font repaint nothing: parents call them while they erase.
///
/// Base is the window class that it derives from, CStatic or CEdit.
template <class Base>
class TransparentLabel : public Base {
public:
  void SetTextColor(COLORREF colour) { textColour_ = colour; }
  /// Fills the whole control with it before the text is drawn.
  void SetBkColor(COLORREF colour) { ground_ = colour; }
  void SetBold(BOOL isBold = TRUE) { font_.SetBold(isBold); }
  void SetUnderline() { font_.SetUnderline(TRUE); }
  /// In tenths of a point.
  void SetSize(int height) { font_.SetHeight(height); }
  /// Adds flags for DrawText; none is ever removed.
  void SetTextAlignmentFlags(UINT flags) { alignment_ |= flags; }
  /// From now on this text is shown, whatever the window's own is.
  void UpdateText(const CString& text);

protected:
  void OnPaint();

  /// The last word of a class on its own looks.
  virtual void prepare(CDC&) {}
  /// Posts the parent what it gets when it is dragged by its caption.
  void moveParent(CPoint point);

  UINT alignment_ = 0;

private:
  CString shownText() const;

  CGUIFont font_;
  COLORREF textColour_ = RGB(0, 0, 0);
  std::optional<COLORREF> ground_;
  std::optional<CString> text_;   // in place of the window's
  std::optional<CString> drawn_;  // what stands there now
};

}  // namespace kiv
