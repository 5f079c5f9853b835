#include "ui/util/controls/TransparentLabel.h"

#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

template <class Base>
CString TransparentLabel<Base>::shownText() const {
  if (text_) return *text_;
  CString text;
  this->GetWindowText(text);
  return text;
}

template <class Base>
void TransparentLabel<Base>::UpdateText(const CString& text) {
  text_ = text;
  if (drawn_ && *drawn_ != text) RedrawUnder(*this);
}

template <class Base>
void TransparentLabel<Base>::OnPaint() {
  CPaintDC dc(this);
  const CString text = shownText();
  const bool isOnOldText = !ground_ && drawn_ && *drawn_ != text;
  drawn_ = text;
  if (isOnOldText) return RedrawUnder(*this);

  CRect area;
  this->GetWindowRect(area);
  this->ScreenToClient(area);
  if (ground_) dc.FillSolidRect(area, *ground_);
  dc.SetBkMode(TRANSPARENT);
  prepare(dc);
  this->SetFont(font_.GetFont(), FALSE);
  dc.SelectObject(font_.GetFont());
  dc.SetTextColor(textColour_);
  if (this->GetExStyle() & WS_EX_RIGHT) alignment_ |= DT_RIGHT;
  if (this->GetExStyle() & WS_EX_RTLREADING) alignment_ |= DT_RTLREADING;
  dc.DrawText(text, area, alignment_ | DT_WORDBREAK | DT_EDITCONTROL | DT_END_ELLIPSIS);
  dc.SelectStockObject(DEFAULT_GUI_FONT);
}

template <class Base>
void TransparentLabel<Base>::moveParent(CPoint point) {
  this->ClientToScreen(&point);
  ::PostMessageA(::GetParent(this->m_hWnd), WM_NCLBUTTONDOWN, HTCAPTION,
                 MAKELONG(static_cast<WORD>(point.x), static_cast<WORD>(point.y)));
}

template class TransparentLabel<CStatic>;
template class TransparentLabel<CEdit>;

}  // namespace kiv
