#include "ui/util/offered/CCaptionBar.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CCaptionBar, CWnd)
  ON_WM_NCPAINT()
  ON_WM_NCACTIVATE()
END_MESSAGE_MAP()

void CCaptionBar::OnNcPaint() {
  const int across = GetSystemMetrics(SM_CXDLGFRAME), down = GetSystemMetrics(SM_CYDLGFRAME);
  const int height = GetSystemMetrics(SM_CYCAPTION);
  CWindowDC dc(this);
  CRect window;
  GetWindowRect(window);
  const int width = window.Width();
  dc.FillSolidRect(across, down, width - 2 * across, height, colour_);
  CRect caption(2 * across + 6, down + 2, width - 2 * across, height);
  dc.DrawText(text_, caption, DT_SINGLELINE | DT_NOCLIP);
  CRect box(width - 21, down + 1, width - 5, height);
  dc.DrawFrameControl(box, DFC_CAPTION, DFCS_CAPTIONCLOSE);
}

BOOL CCaptionBar::OnNcActivate(BOOL) {
  OnNcPaint();
  return TRUE;
}

}  // namespace kiv
