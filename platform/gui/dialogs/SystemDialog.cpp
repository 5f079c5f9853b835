/*
 * Runs a dialog whose behaviour lies in a derived class. The object travels with WM_INITDIALOG
 * into DWLP_USER, from where the procedure passes later messages to take; earlier ones are left
 * unhandled.
 */
#include "platform/gui/dialogs/SystemDialog.h"

#include "platform/gui/dialogs/Dialog.h"

namespace platform {

bool SystemDialog::run(const DialogPlan& plan, HWND owner) {
  HWND window = buildDialog(plan, nullptr, owner, procedure);
  if (window && owner) centreOver(window, owner);
  // Any result but IDOK counts as turning back, as does a window that could not be made.
  return window && runDialog(window, owner, reinterpret_cast<LPARAM>(this)) == IDOK;
}

INT_PTR CALLBACK SystemDialog::procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_INITDIALOG) {
    SetWindowLongPtrA(window, DWLP_USER, lParam);
    auto& dialog = *reinterpret_cast<SystemDialog*>(lParam);
    // Set before begin, which may need the window.
    dialog.window_ = window;
    dialog.begin();
    return TRUE;
  }
  auto dialog = reinterpret_cast<SystemDialog*>(GetWindowLongPtrA(window, DWLP_USER));
  return dialog && dialog->take(message, wParam, lParam);
}

}  // namespace platform
