#pragma once
#include "ui/util/controls/CPalette256.h"
#include "ui/util/links/CMemDC.h"

namespace kiv {

/// The ground of a page or dialog, which paints itself off the screen in its WM_ERASEBKGND. What is drawn on it appears
/// at once when it goes:
///
///   BOOL Page::OnEraseBkgnd(CDC* dc) {
///     PageBackground ground(*this, dc, palette_);
///     picture_.DrawBmp(ground);
///     return FALSE;
///   }
class PageBackground : public CMemDC {
public:
  PageBackground(CWnd& page, CDC* target);
  PageBackground(CWnd& page, CDC* target, CPalette256& palette);

  // Engraved lines: a dark one, and a light one below it or on its right. Ends are not part of them.

  void drawGroove(int left, int right, int y);
  void drawUprightGroove(int x, int top, int bottom);

  /// Around a chosen button. It is open on the right, where what belongs to the choice stands.
  void drawOpenFrame(const CRect& button, int right);

  /// A groove from the end of a caption towards the end of its column.
  struct Separator {
    int rise;       // of the dark line over the caption's middle
    int endMargin;  // between the line and the end
  };
  /// Whether there is room enough for a line that does not look like a mistake.
  bool CaptionHasRoom(CWnd& caption, CFont* font);
  /// False when there is no room. The column ends with the page, or where another control begins.
  bool DrawCaptionSeparator(CWnd& caption, CFont* font, const Separator& separator, CWnd* end = nullptr);

private:
  int textWidth(CWnd& caption, CFont* font);

  CWnd& page_;
};

}  // namespace kiv
