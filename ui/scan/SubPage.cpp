#include "ui/scan/SubPage.h"

#include "ui/scan/CScanTestDlg.h"

namespace kiv {

BOOL SubPage::OnInitDialog() {
  ScanPage::OnInitDialog();
  restore();
  return TRUE;
}

BOOL SubPage::PreTranslateMessage(MSG* message) {
  const bool isEscape = message->message == WM_KEYDOWN && message->wParam == VK_ESCAPE;
  if (!isEscape || ::SendMessageA(message->hwnd, CB_GETDROPPEDSTATE, 0, 0) ||
      ::SendMessageA(::GetParent(message->hwnd), CB_GETDROPPEDSTATE, 0, 0))
    return ScanPage::PreTranslateMessage(message);
  OnRestore();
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
