#include "ui/status/dialogs/CentreWizard.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CentreWizard, CentreSheet)
  ON_WM_CLOSE()
END_MESSAGE_MAP()

CentreWizard::CentreWizard(WindowKind kind, CTSATabDlg& centre, const CString& title)
    : EnterPresses(kind, centre) {
  SetWizardTitle(title);
  m_bSysMenu = TRUE;
}

BOOL CentreWizard::OnInitDialog() {
  const BOOL result = EnterPresses::OnInitDialog();
  ModifyStyleEx(0, WS_EX_APPWINDOW);
  SetIcon(AfxGetApp()->LoadIcon(IDI_STATUS), TRUE);
  return result;
}

/// The sheet's own Cancel, which Escape would press, is off. Dialogs that belong to the wizard have their own.
BOOL CentreWizard::PreTranslateMessage(MSG* message) {
  const bool isEscape = message->message == WM_KEYDOWN && message->wParam == VK_ESCAPE;
  if (!isEscape || !::IsChild(m_hWnd, message->hwnd)) return EnterPresses::PreTranslateMessage(message);
  leave();
  return TRUE;
}

void CentreWizard::leave() {
  centre.DoCallback(CBCloseSession);
  close();
}

}  // namespace kiv
