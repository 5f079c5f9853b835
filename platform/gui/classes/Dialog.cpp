/*
 * Runs dialogs from resource templates, modal through DoModal and modeless through Create. Both
 * look the template up first and then announce the object with NextWindow, so that the window
 * created next is attached to it. WM_INITDIALOG leads to OnInitDialog, which fills the controls
 * from the members, and OnOK reads them back before it closes the dialog.
 */
#include "platform/include/afxwin/dialog.h"

#include "platform/gui/classes/Centred.h"
#include "platform/gui/classes/MessageFrame.h"

IMPLEMENT_DYNAMIC(CDialog, CWnd)

namespace {

struct Template {
  explicit Template(LPCSTR name) : module(AfxFindResourceHandle(name, RT_DIALOG)) {
    if (HRSRC found = FindResourceA(module, name, RT_DIALOG))
      record = static_cast<LPCDLGTEMPLATE>(LockResource(LoadResource(module, found)));
  }

  const HINSTANCE module;
  LPCDLGTEMPLATE record = nullptr;
};

}  // namespace

INT_PTR CDialog::DoModal() {
  Template dialog(m_lpszTemplateName);
  if (!dialog.record) return -1;
  CWnd* owner = GetSafeOwner(m_pParentWnd);
  // Has to live until the call below returns. Its destructor withdraws the object if no window
  // took it, else a later, unrelated window would.
  NextWindow own(*this);
  return DialogBoxIndirectParamA(dialog.module, dialog.record, owner ? owner->m_hWnd : nullptr, nullptr, 0);
}

BOOL CDialog::Create(LPCSTR name, CWnd* parent) {
  Template dialog(name);
  if (!dialog.record) return FALSE;
  NextWindow own(*this);
  return CreateDialogIndirectParamA(dialog.module, dialog.record, parent ? parent->m_hWnd : nullptr, nullptr,
                                    0) != nullptr;
}

LRESULT CDialog::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  if (message != WM_INITDIALOG) return CWnd::WindowProc(message, wParam, lParam);
  return startCentred(*this, [this] { return OnInitDialog(); });
}

BOOL CDialog::OnInitDialog() {
  UpdateData(FALSE);
  return TRUE;
}

BOOL CDialog::PreTranslateMessage(MSG* message) {
  bool isKey = message->message >= WM_KEYFIRST && message->message <= WM_KEYLAST;
  return isKey && IsDialogMessageA(m_hWnd, message);
}

void CDialog::OnOK() {
  // When the exchange refuses an entry, the dialog stays open for correcting it.
  if (UpdateData()) EndDialog(IDOK);
}
void CDialog::OnCancel() {
  EndDialog(IDCANCEL);
}

BEGIN_MESSAGE_MAP(CDialog, CWnd)
  ON_COMMAND(IDOK, &CDialog::OnOK)
  ON_COMMAND(IDCANCEL, &CDialog::OnCancel)
END_MESSAGE_MAP()
