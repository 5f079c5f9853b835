/*
 * Loads texts from the module's resources, shows them or system messages in modal boxes, and
 * selects a field's whole content for typing over.
 */
#include "ui/ports/Messages.h"

#include "framework/base/Exception.h"

namespace kiv {

CString getText(UINT id) {
  CString text;
  text.LoadString(id);
  return text;
}

void showMessage(HWND owner, UINT text, UINT caption, UINT type) {
  MessageBoxA(owner, getText(text), getText(caption), type);
}

void showFailure(HWND owner, int code) {
  MessageBoxA(owner, getSystemMessage(code).c_str(), getText(IDS_ERROR), MB_ICONERROR);
}

void askAgain(CEdit& field) {
  field.SetFocus();
  field.SetSel(0, -1);
}

}  // namespace kiv
