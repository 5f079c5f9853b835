#pragma once
// Dialogs for tests: a template of the test program, and what its procedure does as a function.

#include <functional>
#include <future>

#include "platform/computer/Desk.h"
#include "platform/include/winuser.h"

namespace platform {

/// What it answers is what a DLGPROC answers.
using Handler = std::function<INT_PTR(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam)>;

inline const DLGTEMPLATE* dialogTemplate(int id) {
  HRSRC found = FindResourceA(nullptr, MAKEINTRESOURCEA(id), RT_DIALOG);
  return static_cast<const DLGTEMPLATE*>(LockResource(LoadResource(nullptr, found)));
}

/// The DLGPROC for a Handler that comes with WM_INITDIALOG.
inline INT_PTR CALLBACK callHandler(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_INITDIALOG) SetWindowLongPtrA(dialog, DWLP_USER, lParam);
  auto handler = reinterpret_cast<const Handler*>(GetWindowLongPtrA(dialog, DWLP_USER));
  return handler && *handler ? (*handler)(dialog, message, wParam, lParam) : message == WM_INITDIALOG;
}

inline INT_PTR runTestDialog(const DLGTEMPLATE* dialog, const Handler& handler = {}, HWND owner = nullptr) {
  return DialogBoxIndirectParamA(nullptr, dialog, owner, callHandler, reinterpret_cast<LPARAM>(&handler));
}

/// Ends with the number of the first button that is pressed.
inline INT_PTR endByButton(HWND dialog, UINT message, WPARAM wParam, LPARAM) {
  if (message == WM_COMMAND && HIWORD(wParam) == BN_CLICKED && LOWORD(wParam) <= IDHELP)
    return EndDialog(dialog, LOWORD(wParam));
  return message == WM_INITDIALOG;
}

}  // namespace platform
