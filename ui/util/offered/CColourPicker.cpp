#include "ui/util/offered/CColourPicker.h"

#include <algorithm>

namespace kiv {

IMPLEMENT_DYNCREATE(CColourPicker, CButton)

BEGIN_MESSAGE_MAP(CColourPicker, CButton)
  ON_CONTROL_REFLECT_EX(BN_CLICKED, &CColourPicker::OnClicked)
  ON_WM_CREATE()
  ON_WM_DRAWITEM_REFLECT()
  ON_MESSAGE(kColourChanged, &CColourPicker::OnColourChanged)
  ON_MESSAGE(kColourChosen, &CColourPicker::OnColourChosen)
  ON_MESSAGE(kColourCancelled, &CColourPicker::OnColourCancelled)
END_MESSAGE_MAP()

void CColourPicker::SetBkColour(COLORREF colour) {
  ground_ = colour;
  if (m_hWnd) RedrawWindow();
}

void CColourPicker::SetTextColour(COLORREF colour) {
  text_ = colour;
  if (m_hWnd) RedrawWindow();
}

void CColourPicker::PreSubclassWindow() {
  ModifyStyle(0, BS_OWNERDRAW);
  CButton::PreSubclassWindow();
  fitSize();
}

int CColourPicker::OnCreate(CREATESTRUCTA*) {
  const int result = static_cast<int>(Default());
  if (result != -1) fitSize();
  return result;
}

void CColourPicker::fitSize() {
  const int edgeWidth = GetSystemMetrics(SM_CXEDGE), edgeHeight = GetSystemMetrics(SM_CYEDGE);
  const int size = std::max(
      {5 * edgeWidth, GetSystemMetrics(SM_CXHSCROLL), 5 * edgeHeight, GetSystemMetrics(SM_CYVSCROLL)});
  CRect window;
  GetWindowRect(window);
  const int width = std::max(window.Width(), 2 * (edgeWidth + size)), height = size + 2 * edgeHeight;
  SetWindowPos(nullptr, 0, 0, width, height, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
  arrow_ = {width - size - edgeWidth, edgeHeight, width - edgeWidth, height - edgeHeight};
}

// ---- choosing ---------------------------------------------------------------------------------------------

/// The parent gets no click.
BOOL CColourPicker::OnClicked() {
  CRect window;
  GetWindowRect(window);
  isOpen_ = true;
  popup_ = std::make_unique<CColourPopup>(CPoint(window.left, window.bottom), GetColour(), this, defaultText_,
                                          customText_);
  Invalidate();
  tell(kPopupOpened, GetColour());
  return TRUE;
}

void CColourPicker::tell(ColourMessage message, COLORREF colour) {
  if (CWnd* parent = GetParent()) parent->SendMessage(message, colour, GetDlgCtrlID());
}

LRESULT CColourPicker::OnColourChanged(WPARAM colour, LPARAM) {
  if (tracks_) SetColour(static_cast<COLORREF>(colour));
  tell(kColourChanged, static_cast<COLORREF>(colour));
  return 0;
}

void CColourPicker::close(ColourMessage message, COLORREF colour) {
  isOpen_ = false;
  SetColour(colour);
  tell(kPopupClosed, colour);
  tell(message, colour);
}

LRESULT CColourPicker::OnColourChosen(WPARAM colour, LPARAM) {
  close(kColourChosen, static_cast<COLORREF>(colour));
  return 0;
}

LRESULT CColourPicker::OnColourCancelled(WPARAM colour, LPARAM) {
  close(kColourCancelled, static_cast<COLORREF>(colour));
  return 0;
}

// ---- looks ------------------------------------------------------------------------------------------------

void CColourPicker::DrawItem(DRAWITEMSTRUCT* item) {
  CDC& dc = *CDC::FromHandle(item->hDC);
  const bool isEnabled = !(item->itemState & ODS_DISABLED);
  const bool isPressed = isOpen_ || item->itemState & ODS_SELECTED;
  dc.DrawFrameControl(arrow_, DFC_SCROLL,
                      DFCS_SCROLLDOWN | (isPressed ? DFCS_PUSHED : 0) | (isEnabled ? 0 : DFCS_INACTIVE));
  CRect area = item->rcItem;
  dc.DrawEdge(area, EDGE_SUNKEN, BF_RECT);
  area.DeflateRect(GetSystemMetrics(SM_CXEDGE), GetSystemMetrics(SM_CYEDGE));
  area.right -= arrow_.Width();
  const bool isPlain = !isEnabled || ground_ == kDefaultColour;
  dc.FillSolidRect(area, isPlain ? GetSysColor(COLOR_BTNFACE) : ground_);
  drawCaption(dc, area, isEnabled);
  area.DeflateRect(1, 1);
  if (item->itemState & ODS_FOCUS) dc.DrawFocusRect(area);
}

void CColourPicker::drawCaption(CDC& dc, CRect area, bool isEnabled) {
  CString text;
  GetWindowText(text);
  if (text.IsEmpty()) return;
  constexpr UINT kFormat = DT_CENTER | DT_VCENTER | DT_SINGLELINE;
  dc.SetBkMode(TRANSPARENT);
  if (isEnabled) {
    dc.SetTextColor(text_ == kDefaultColour ? RGB(0, 0, 0) : text_);
    dc.DrawText(text, area, kFormat);
    return;
  }
  CRect shifted = area;
  shifted.OffsetRect(1, 1);
  dc.SetTextColor(GetSysColor(COLOR_BTNHIGHLIGHT));
  dc.DrawText(text, shifted, kFormat);
  dc.SetTextColor(GetSysColor(COLOR_BTNSHADOW));
  dc.DrawText(text, area, kFormat);
}

}  // namespace kiv
