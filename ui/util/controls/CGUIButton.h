#pragma once
#include "ui/util/controls/CGUIFont.h"
#include "ui/util/controls/PictureButton.h"

namespace kiv {

/// A picture button that its parent paints: each WM_ERASEBKGND calls DrawButton, after the background. The control in
/// the template is a BUTTON; its own window only follows the mouse and has the focus.
class CGUIButton : public PictureButton<CStatic> {
  DECLARE_DYNAMIC(CGUIButton)
public:
  using PictureButton::Initialize;
  /// The form without a hover picture, from that module.
  void Initialize(HINSTANCE module, UINT normal, UINT pressed, COLORREF transparent, COLORREF text);
  using PictureButton::InitializeNoStretch;
  /// Does nothing.
  void InitializeNoStretch(UINT, UINT, COLORREF, COLORREF) {}
  void SetDisabledBitmap(UINT id, COLORREF transparent);

  /// Picture and caption, on a context of the parent.
  void DrawButton(CDC* dc);
  /// The same, on a background that is kept from now on when SetSaveBmp wants it.
  void DrawButton(CPaintDC* dc);

  void SetTextBold() { font_.SetBold(TRUE); }
  void SetTextUnderline() { font_.SetUnderline(TRUE); }
  /// In tenths of a point.
  void SetTextSize(int height) { font_.SetHeight(height); }
  void SetTextRect(const CRect& place) { textPlace_ = place; }
  CRect GetTextRect() const { return textPlace_; }

  /// Keeps the backgrounds of pictures to come.
  void SetSaveBmp() { keepsBackground_ = TRUE; }
  void SetOverlap(int overlaps);
  /// The greys of pictures to come become the colours of the desktop.
  void SetMapSystemColors(BOOL maps) { mapsColours_ = maps; }
  /// The mouse pointer is a hand over the button.
  void EnableCursorMorph(BOOL enable) { hasHand_ = enable != FALSE; }

  void DrawItem(DRAWITEMSTRUCT* item) override;

protected:
  void OnMouseMove(UINT flags, CPoint point);
  DECLARE_MESSAGE_MAP()

  /// What is to be seen now; null when there is no picture for it.
  CTransparentBmp* shown() const;
  bool hasFocus() const { return ::GetFocus() == m_hWnd; }
  /// Takes the window's place in the parent, too.
  void initialize(Source normal, Source hover, Source pressed, bool stretches,
                  HINSTANCE module = nullptr) override;

  CRect place_;
  CGUIFont font_;

private:
  void drawCaption(CDC* dc);

  CRect textPlace_;
  bool hasHand_ = false;
};

}  // namespace kiv
