/*
 * Gives the pages behind a button their first values and their keys. Cancel uses the same
 * restore() as the start, and then leaves the way OK does.
 */
#include "ui/scan/SubPage.h"

#include "ui/scan/CScanTestDlg.h"

namespace kiv {

BOOL SubPage::OnInitDialog() {
  ScanPage::OnInitDialog();
  restore();
  return TRUE;
}

BOOL SubPage::PreTranslateMessage(MSG* message) {
  const HWND focus = message->hwnd;
  const bool isKey = message->message == WM_KEYDOWN, isEscape = isKey && message->wParam == VK_ESCAPE;
  // A focused button that is the default one answers Enter itself.
  const bool isEnter = isKey && message->wParam == VK_RETURN &&
                       !(::SendMessageA(focus, WM_GETDLGCODE, 0, 0) & DLGC_DEFPUSHBUTTON);
  // The focus may be in the edit field of a combo box, whose parent then knows about the list.
  if ((!isEscape && !isEnter) || ::SendMessageA(focus, CB_GETDROPPEDSTATE, 0, 0) ||
      ::SendMessageA(::GetParent(focus), CB_GETDROPPEDSTATE, 0, 0))
    return ScanPage::PreTranslateMessage(message);
  isEscape ? OnRestore() : OnReturn();
  return TRUE;
}

void SubPage::OnReturn() {
  main_.ShowPage(main_.dataDirector);
}

void SubPage::OnRestore() {
  restore();
  OnReturn();
}

}  // namespace kiv
