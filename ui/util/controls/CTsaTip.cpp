#include "ui/util/controls/CTsaTip.h"

#include "ui/util/controls/CTSAButton.h"

namespace kiv {

IMPLEMENT_DYNAMIC(CTsaTip, CWnd)
BEGIN_MESSAGE_MAP(CTsaTip, CWnd)
  ON_WM_PAINT()
  ON_WM_LBUTTONUP()
  ON_WM_MOUSEMOVE()
END_MESSAGE_MAP()

BOOL CTsaTip::Create(CWnd* parent, const CString& text, DWORD textColour, DWORD groundColour,
                     DWORD borderColour, CTSAButton* button) {
  text_ = text;
  textColour_ = textColour;
  groundColour_ = groundColour;
  borderColour_ = borderColour;
  button_ = button;
  return CreateEx(WS_EX_NOACTIVATE, AfxRegisterWndClass(CS_SAVEBITS), nullptr, WS_POPUP, CRect(), parent, 0);
}

void CTsaTip::Show(CPoint corner) {
  if (!text_.IsEmpty()) {
    CClientDC dc(this);
    dc.SelectStockObject(DEFAULT_GUI_FONT);
    const CSize size = dc.GetTextExtent(text_) + CSize(10, 2);
    SetWindowPos(nullptr, corner.x, corner.y, size.cx, size.cy, SWP_NOACTIVATE | SWP_NOZORDER);
  }
  // Without its owner, which may lie below a window that has the keys, and would cover it.
  SetWindowPos(&wndTop, 0, 0, 0, 0,
               SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE | SWP_NOOWNERZORDER | SWP_SHOWWINDOW);
}

void CTsaTip::OnPaint() {
  CPaintDC dc(this);
  CRect area;
  GetClientRect(area);
  dc.FillSolidRect(area, borderColour_);
  area.DeflateRect(1, 1);
  dc.FillSolidRect(area, groundColour_);
  dc.SelectStockObject(DEFAULT_GUI_FONT);
  dc.SetBkMode(TRANSPARENT);
  dc.SetTextColor(textColour_);
  dc.TextOut(5, 1, text_);
}

void CTsaTip::OnLButtonUp(UINT flags, CPoint point) {
  button_->ToolTipClicked(flags, point);
}

void CTsaTip::OnMouseMove(UINT flags, CPoint point) {
  button_->ToolTipHovered(flags, point);
}

}  // namespace kiv
