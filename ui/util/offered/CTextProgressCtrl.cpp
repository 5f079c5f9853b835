/*
 * Paints a progress bar from its own position and range, in memory first and then on the screen.
 * SetPos repaints at once, but only when the bar's width in pixels changes. A text set through the
 * window's messages takes the place of the percentage, and reading the window's text gives back
 * that text alone.
 */
#include "ui/util/offered/CTextProgressCtrl.h"

#include "ui/util/links/CMemDC.h"

namespace kiv {

constexpr COLORREF kShadow = 0x808080;

BEGIN_MESSAGE_MAP(CTextProgressCtrl, CProgressCtrl)
  ON_WM_PAINT()
  ON_WM_ERASEBKGND()
  ON_WM_SIZE()
  ON_MESSAGE(WM_SETTEXT, &CTextProgressCtrl::OnSetText)
  ON_MESSAGE(WM_GETTEXT, &CTextProgressCtrl::OnGetText)
END_MESSAGE_MAP()

double CTextProgressCtrl::fraction() const {
  // The 0.0 turns the sums into double before they can overflow or be divided as integers: 50 in 0
  // to 200 gives 0.25.
  return lower_ < upper_ ? (0.0 + position_ - lower_) / (0.0 + upper_ - lower_) : 0;
}

int CTextProgressCtrl::SetPos(int position) {
  if (!m_hWnd) return -1;
  const int previous = std::exchange(position_, position);
  CRect area;
  GetClientRect(area);
  const int width = static_cast<int>(fraction() * area.Width());
  // On 200 pixels a step of 1 in a range of 1000 is a fifth of a pixel, so most such steps paint
  // nothing.
  if (std::exchange(barWidth_, width) != width) RedrawWindow();
  return previous;
}

void CTextProgressCtrl::SetShowText(BOOL shows) {
  if (m_hWnd && shows != showsText_) Invalidate();
  showsText_ = shows;
}

/// Also what draws nothing must begin and end painting, or it would be asked again for ever.
void CTextProgressCtrl::OnPaint() {
  ModifyStyle(0, WS_BORDER);
  CPaintDC screen(this);
  if (lower_ >= upper_) return;
  CMemDC memory(&screen);
  draw(memory);
}

void CTextProgressCtrl::draw(CDC& dc) {
  constexpr int kShadowHeight = 2;
  CRect area;
  GetWindowRect(area);
  ScreenToClient(area);
  const int end = area.left + static_cast<int>(area.Width() * fraction());
  const CRect bar(area.left, area.top, end, area.bottom - kShadowHeight),
      rest(end, area.top, area.right, area.bottom);
  dc.FillSolidRect(bar, GetForeColour());
  dc.FillSolidRect(bar.left, bar.bottom, bar.Width(), kShadowHeight, kShadow);
  dc.FillSolidRect(rest, GetBkColour());

  if (showsText_) {
    CString text = shown_;
    if (text.IsEmpty()) text.Format("%d%%", static_cast<int>(fraction() * 100));
    dc.SetBkMode(TRANSPARENT);
    dc.SelectStockObject(DEFAULT_GUI_FONT);
    // The whole text is drawn twice at the same place, each time clipped to one part, so a letter
    // across the bar's end has both colours.
    for (auto [part, colour] : {std::pair(bar, GetTextBkColour()), {rest, GetTextForeColour()}}) {
      CRgn clip;
      clip.CreateRectRgnIndirect(&part);
      dc.SelectClipRgn(&clip);
      dc.SetTextColor(colour);
      dc.DrawText(text, area, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_END_ELLIPSIS);
    }
    // The frame below must not be cut off by the last clip.
    dc.SelectClipRgn(nullptr);
  }

  // Its upper and left lines lie outside.
  CRect frame;
  GetClientRect(frame);
  frame.OffsetRect(-1, -1);
  frame.InflateRect(1, 1);
  CBrush grey(kShadow);
  dc.FrameRect(frame, &grey);
}

void CTextProgressCtrl::OnSize(UINT, int, int) {
  Default();
  // No real width is -1, so the next SetPos repaints even if the bar comes out as wide as before.
  barWidth_ = -1;
}

LRESULT CTextProgressCtrl::OnSetText(WPARAM, LPARAM text) {
  const LRESULT result = Default();
  // A null pointer makes an empty CString, which brings the percentage back.
  const CString given = reinterpret_cast<const char*>(text);
  if (given != shown_) {
    shown_ = given;
    Invalidate();
  }
  return result;
}

LRESULT CTextProgressCtrl::OnGetText(WPARAM size, LPARAM buffer) {
  if (!size || !buffer) return 0;
  auto* text = reinterpret_cast<char*>(buffer);
  // Leaves room for the final zero, which the answer does not count: a size of 4 takes three
  // characters.
  const size_t length = std::string_view(shown_.GetString()).copy(text, size - 1);
  text[length] = '\0';
  return static_cast<LRESULT>(length);
}

}  // namespace kiv
