/*
 * Paints a static control as a coloured strip with a white caption and a thin frame, and shows a
 * balloon beside it. The owner calls Highlight and UnHighlight, which set the colour for the next
 * paint and open or remove the balloon. OnPaint also measures the balloon's text, so the large
 * size is chosen only for a balloon opened after such a paint.
 */
#include "ui/util/dialogs/InsetWind.h"

namespace kiv {

IMPLEMENT_DYNAMIC(InsetWind, CStatic)

BEGIN_MESSAGE_MAP(InsetWind, CStatic)
  ON_WM_PAINT()
END_MESSAGE_MAP()

void InsetWind::Initialize(const CString& caption) {
  SetWindowText(caption);
}

void InsetWind::Initialize(const CString& caption, const CString& title, const CString& text) {
  Initialize(caption);
  text_ = text;
  balloon_.SetMessage(text);
  balloon_.SetTitle(title);
  hasBalloon_ = true;
}

void InsetWind::Highlight() {
  CRect band;
  GetWindowRect(band);
  // A rectangle without width, at the band's right edge in screen coordinates. Both sides must be
  // known before ShowWindow, which chooses between them when it creates the balloon.
  const CRect edge(band.right, band.top, band.right, band.bottom);
  balloon_.SetPosition(edge);
  balloon_.SetOtherSide(band.left);
  isHighlighted_ = true;
  if (hasBalloon_) balloon_.ShowWindow(TRUE, GetParent(), isLarge_);
  Invalidate();
}

void InsetWind::UnHighlight() {
  isHighlighted_ = false;
  if (hasBalloon_) balloon_.ShowWindow(FALSE, GetParent(), isLarge_);
  Invalidate();
  balloon_.DestroyWindow();
}

void InsetWind::OnPaint() {
  constexpr int kWidestText = 1141;  // that the small balloon has room for, on one line
  constexpr int kStripHeight = 18;
  CPaintDC dc(this);
  CRect area;
  GetClientRect(area);
  // Measured before drawCaption selects its own font.
  if (dc.GetTextExtent(text_).cx > kWidestText) isLarge_ = true;
  const CRect strip(area.left, area.top, area.right, kStripHeight);
  dc.FillSolidRect(strip, GetSysColor(isHighlighted_ ? COLOR_HIGHLIGHT : COLOR_BTNSHADOW));
  drawFrame(dc, area);
  drawCaption(dc, strip);
}

void InsetWind::drawFrame(CDC& dc, const CRect& area) {
  const int right = area.right - 1, bottom = area.bottom - 1;
  dc.FillSolidRect(area.left, area.top, 1, area.Height(), GetSysColor(COLOR_BTNSHADOW));
  CPen white(PS_SOLID, 1, RGB(255, 255, 255));
  CPen* previous = dc.SelectObject(&white);
  dc.MoveTo(area.left, bottom);
  dc.LineTo(right, bottom);
  // LineTo leaves out its end point, so the line aims one above the top to reach the topmost
  // pixel.
  dc.LineTo(right, area.top - 1);
  dc.SelectObject(previous);
}

void InsetWind::drawCaption(CDC& dc, CRect strip) {
  CString caption;
  GetWindowText(caption);
  strip.OffsetRect(5, 2);
  UINT format = DT_LEFT;
  if (GetExStyle() & WS_EX_RIGHT) {
    // Together with the 5 above this makes -4, so in a strip of 100 the caption ends at 96.
    strip.OffsetRect(-9, 0);
    format = DT_RIGHT;
  }
  if (GetExStyle() & WS_EX_RTLREADING) format |= DT_RTLREADING;
  CFont* previous = dc.SelectObject(font_.GetFont());
  dc.SetBkMode(TRANSPARENT);
  dc.SetTextColor(RGB(255, 255, 255));
  dc.DrawText(caption, strip, format);
  dc.SelectObject(previous);
}

}  // namespace kiv
