/*
 * Moves a pane between the rectangles stored for its sizes and hides the controls that find no
 * room there. Init and InitMinSize2 fill the rectangles that SetSize picks from, so they come
 * first. UpdateVisibleControls measures where the window and its button lie now, so it must follow
 * SetSize, which does not call it. The group at the end hands one size to each of its panes.
 */
#include "ui/util/offered/CGUIExpandWnd.h"

namespace kiv {

IMPLEMENT_DYNAMIC(CGUIExpandWnd, CDialog)
IMPLEMENT_DYNAMIC(CGUIExpandWndControl, CObject)

void CGUIExpandWnd::Init(const CRect& collapsed, const CRect& middle, const CRect& expanded) {
  places_[kCollapsed] = collapsed;
  places_[kMiddle] = middle;
  places_[kExpanded] = expanded;
}

CRect CGUIExpandWnd::areaOf(CWnd& control) const {
  CRect area;
  control.GetWindowRect(area);
  ScreenToClient(area);
  return area;
}

void CGUIExpandWnd::SetWindowRect(const CRect& place) {
  SetWindowPos(nullptr, place.left, place.top, place.Width(), place.Height(), SWP_SHOWWINDOW | SWP_NOZORDER);
}

void CGUIExpandWnd::SetSize(int size) {
  constexpr int kButtonMargin = 2;
  size_ = size;
  // size_ keeps the number as given; only the choice of the rectangle falls back to kExpanded.
  SetWindowRect(places_[size >= kMiddle && size <= kCollapsedToo ? size : kExpanded]);
  if (!button_) return;
  const CRect button = areaOf(*button_);
  button_->MoveWindow(button.left, areaOf(*this).bottom - kButtonMargin - button.Height(), button.Width(),
                      button.Height());
}

void CGUIExpandWnd::UpdateVisibleControls() {
  const CRect pane = areaOf(*this);
  // Without a button the band has no height and IntersectRect answers false, so only a control's
  // upper left corner can hide it.
  const CRect band(pane.left, button_ ? areaOf(*button_).top - 1 : pane.bottom, pane.right, pane.bottom);
  for (int id : ids_) {
    CWnd* control = GetDlgItem(id);
    if (!control) continue;
    const CRect area = areaOf(*control);
    CRect overlap;
    // A control that begins inside and clear of the band, but reaches over the right or lower
    // edge, stays as it was.
    if (area.top >= band.bottom || !pane.PtInRect(area.TopLeft()) || overlap.IntersectRect(&area, &band))
      control->ShowWindow(SW_HIDE);
    else if (pane.PtInRect(area.BottomRight()))
      control->ShowWindow(SW_SHOW);
  }
}

void CGUIExpandWnd::DrawControl(CDC* dc) {
  CRect area;
  GetClientRect(area);
  const int right = area.right - 1, bottom = area.bottom - 1, titleHeight = title_.ReturnHeight();
  CPen line(PS_SOLID, 1, RGB(98, 122, 182));
  CPen* previous = dc->SelectObject(&line);
  dc->MoveTo(area.left, titleHeight);
  dc->LineTo(area.left, bottom);
  dc->LineTo(right, bottom);
  dc->LineTo(right, titleHeight - 1);
  if (titleHeight) title_.TransBlt(dc, area.left, area.top, 0, 0);
  if (size_ == kCollapsed || size_ == kCollapsedToo) {  // so low that the title may cover it
    dc->MoveTo(area.left, bottom);
    dc->LineTo(area.right, bottom);
  }
  // GDI does not delete a pen that is still selected, so the old one goes back before line is
  // destroyed.
  dc->SelectObject(previous);
}

BOOL CGUIExpandWnd::PreTranslateMessage(MSG* message) {
  const bool closes =
      message->message == WM_KEYDOWN && (message->wParam == VK_RETURN || message->wParam == VK_ESCAPE);
  // TRUE ends the message here, before the dialog can turn the key into IDOK or IDCANCEL.
  return closes || CDialog::PreTranslateMessage(message);
}

void CGUIExpandWndControl::Init(const CRect*, CGUIExpandWnd* first, CGUIExpandWnd* second,
                                CGUIExpandWnd* third) {
  panes_ = {first};
  if (second) panes_.push_back(second);
  // A third pane without a second is left out, as sizes go to panes by position.
  if (second && third) panes_.push_back(third);
}

void CGUIExpandWndControl::setSizes(const std::vector<int>& sizes) {
  for (size_t i = 0; i < panes_.size(); ++i) panes_[i]->SetSize(sizes[i]);
}

}  // namespace kiv
