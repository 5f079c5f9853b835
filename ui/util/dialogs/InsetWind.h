#pragma once
#include "ui/util/dialogs/PopupWindow.h"

namespace kiv {

/// A dark band with the caption of what stands below it, for a STATIC without SS_NOTIFY: its owner sees the mouse and
/// highlights the band, which then explains itself in a speech balloon.
class InsetWind : public CStatic {
  DECLARE_DYNAMIC(InsetWind)
public:
  void Initialize(const CString& caption);
  /// With a balloon.
  void Initialize(const CString& caption, const CString& title, const CString& text);

  void Highlight();
  void UnHighlight();

protected:
  void OnPaint();
  DECLARE_MESSAGE_MAP()

private:
  void drawFrame(CDC& dc, const CRect& area);
  void drawCaption(CDC& dc, CRect strip);

  bool isHighlighted_ = false;
  bool hasBalloon_ = false;
  bool isLarge_ = false;  // from the first paint with a long text on
  CString text_;
  CGUIFont font_;
  PopupWindow balloon_;
};

}  // namespace kiv
