/*
 * Paints owner-drawn links on their own context and opens web addresses. DrawItem passes only
 * requests for the entire link on to DrawButton, which draws picture, caption and focus frame in
 * this order. GotoURL tries the shell first and then the browser's command; like ReportError it is
 * static and needs no link.
 */
#include "ui/util/links/CLink.h"

#include <shellapi.h>

#include "ui/util/links/WebBrowser.h"
#include "ui/util/registry/CSpy.h"
#include "ui/util/services/startProgram.h"

namespace kiv {

IMPLEMENT_DYNAMIC(CLink, COwnButton)
IMPLEMENT_DYNAMIC(CUrlLink, CLink)
IMPLEMENT_DYNAMIC(CHelpLink, CLink)
IMPLEMENT_DYNAMIC(CWizardLink, CLink)
BEGIN_MESSAGE_MAP(CLink, COwnButton)
  ON_WM_MOUSEMOVE()
  ON_WM_LBUTTONUP()
END_MESSAGE_MAP()

void CLink::DrawItem(DRAWITEMSTRUCT* item) {
  // Another state needs clean ground, and paints the link again.
  if (!(item->itemAction & ODA_DRAWENTIRE)) return redraw();
  DrawButton(CDC::FromHandle(item->hDC), item->rcItem, item->itemState);
}

void CLink::DrawButton(CDC* dc, const CRect& area, UINT state) {
  if (CTransparentBmp* picture = shown(state)) picture->TransBlt(dc, area.left, area.top, 0, 0);
  CString text;
  GetWindowText(text);
  CRect caption(captionCorner(area), area.BottomRight());
  dc->SelectObject(&font_);
  const int mode = dc->SetBkMode(TRANSPARENT);
  dc->SetTextColor(captionColour());
  dc->DrawText(text, caption, captionFormat());
  // Only a link that Tab can reach shows the focus. A caption 50 wide that begins at 40 is framed
  // from 40 to 92.
  if (state & ODS_FOCUS && GetStyle() & WS_TABSTOP) {
    caption.right = caption.left + dc->GetTextExtent(text).cx + 2;
    dc->DrawFocusRect(caption);
  }
  dc->SetBkMode(mode);
  dc->SelectStockObject(DEFAULT_GUI_FONT);
}

CUrlLink::CUrlLink() {
  lookLikeWebLink();
}

HINSTANCE CUrlLink::GotoURL(const CString& address, int show) {
  const HINSTANCE result = ShellExecuteA(nullptr, "open", address, nullptr, nullptr, show);
  if (reinterpret_cast<INT_PTR>(result) > kLastShellFailure) return result;
  const CString command = getBrowserCommand(address);
  // An empty command counts as success here: nothing is started and nothing logged.
  if (const DWORD failure = command.IsEmpty() ? ERROR_SUCCESS : startProgram(command.GetString())) {
    CSpy spy;
    spy.OutputData("CreateProcess()...GetLastError()");
    spy.OutputData(failure);
  }
  return result;
}

void CUrlLink::ReportError(int code) {
  AfxMessageBox(describeLinkFailure(code), MB_OK | MB_ICONEXCLAMATION);
}

}  // namespace kiv
