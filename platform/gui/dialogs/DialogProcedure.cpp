// What every dialog does when its own procedure leaves a message alone.

#include "platform/gui/dialogs/Dialog.h"

namespace platform {
namespace {

/// Their answer is what the procedure answers, not DWLP_MSGRESULT.
bool isAnsweredDirectly(UINT message) {
  // The WM_CTLCOLOR messages answer with a brush and the three item messages with a number that
  // the sender uses, so the value itself has to get through. For other messages a nonzero answer
  // says only that the procedure has dealt with them.
  switch (message) {
    case WM_INITDIALOG:
    case WM_COMPAREITEM:
    case WM_VKEYTOITEM:
    case WM_CHARTOITEM:
    case WM_CTLCOLORMSGBOX:
    case WM_CTLCOLOREDIT:
    case WM_CTLCOLORLISTBOX:
    case WM_CTLCOLORBTN:
    case WM_CTLCOLORDLG:
    case WM_CTLCOLORSCROLLBAR:
    case WM_CTLCOLORSTATIC:
      return true;
    default:
      return false;
  }
}

// The dialog is asked for its own brush through its window procedure. A procedure that answers
// WM_CTLCOLORDLG therefore colours the background as well, without handling WM_ERASEBKGND.
void erase(HWND window, HDC dc) {
  auto paper =
      SendMessageA(window, WM_CTLCOLORDLG, reinterpret_cast<WPARAM>(dc), reinterpret_cast<LPARAM>(window));
  RECT client;
  GetClientRect(window, &client);
  FillRect(dc, &client, reinterpret_cast<HBRUSH>(paper));
}

/// Not while Cancel is disabled: the dialog has work that must end first.
void cancel(HWND window) {
  HWND button = GetDlgItem(window, IDCANCEL);
  // A dialog without a Cancel button still gets the command, with a null handle. It is posted, so
  // the dialog deals with it only after the current message has returned.
  if (!button || IsWindowEnabled(button))
    PostMessageA(window, WM_COMMAND, IDCANCEL, reinterpret_cast<LPARAM>(button));
}

void focusNext(HWND window, WPARAM wParam, bool isHandle) {
  // With isHandle set, wParam is the control itself; otherwise it is a direction, and nonzero
  // means the previous tab stop.
  HWND control =
      isHandle ? reinterpret_cast<HWND>(wParam) : GetNextDlgTabItem(window, GetFocus(), wParam != 0);
  if (control) focusControl(control);
  frameDefaultButton(outermostDialog(window));
}

LRESULT serveDialog(HWND window, Dialog& dialog, UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_ERASEBKGND:
      erase(window, reinterpret_cast<HDC>(wParam));
      return TRUE;
    case WM_SETFOCUS:
      if (HWND first = GetNextDlgTabItem(window, nullptr, FALSE)) focusControl(first);
      return 0;
    case WM_CLOSE:
      cancel(window);
      return 0;
    case WM_NEXTDLGCTL:
      focusNext(window, wParam, LOWORD(lParam));
      return 0;
    case WM_GETFONT:
      return reinterpret_cast<LRESULT>(dialog.font.get());
    case DM_GETDEFID:
      // The high word tells "there is a default button" from a plain 0: for button 1 the answer is
      // MAKELONG(1, DC_HASDEFID).
      return dialog.defaultButton ? MAKELONG(dialog.defaultButton, DC_HASDEFID) : 0;
    case DM_SETDEFID:
      dialog.defaultButton = static_cast<int>(wParam);
      frameDefaultButton(outermostDialog(window));
      return TRUE;
  }
  return DefWindowProcA(window, message, wParam, lParam);
}

}  // namespace

void registerDialogClass() {
  WNDCLASSA dialog = {};
  dialog.style = CS_DBLCLKS | CS_SAVEBITS;
  dialog.lpfnWndProc = DefDlgProcA;
  // Room for the DWLP_ values. DefDlgProcA reads the procedure from there and keeps the message
  // result there.
  dialog.cbWndExtra = DLGWINDOWEXTRA;
  dialog.hCursor = LoadCursorA(nullptr, IDC_ARROW);
  dialog.lpszClassName = "#32770";
  RegisterClassA(&dialog);
}

}  // namespace platform

using namespace platform;

// The dialog's own procedure goes first, and serveDialog gets only what it answers with 0. Ending
// and taking down come before both, so the procedure cannot hold them up.
LRESULT WINAPI DefDlgProcA(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  auto dialog = findDialog(window);
  if (!dialog) return DefWindowProcA(window, message, wParam, lParam);  // it is still being made
  if (message == kEndDialog) return EndDialog(window, static_cast<INT_PTR>(wParam));
  if (message == WM_DESTROY) dialog->enableOwner();
  // The dialog is forgotten before the procedure sees its last message, yet serveDialog may still
  // use it below. What findDialog returned has to keep it alive until then.
  if (message == WM_NCDESTROY) {
    dialog->isOver = true;
    forgetDialog(window);
  }
  if (auto procedure = reinterpret_cast<DLGPROC>(GetWindowLongPtrA(window, DWLP_DLGPROC))) {
    // Cleared each time, so that a procedure which sets no result does not hand out the one of an
    // earlier message.
    SetWindowLongPtrA(window, DWLP_MSGRESULT, 0);
    INT_PTR answer = procedure(window, message, wParam, lParam);
    // Returned even when it is 0, since FALSE here tells whoever made the dialog to leave the
    // focus alone.
    if (message == WM_INITDIALOG) return answer;
    if (answer) return isAnsweredDirectly(message) ? answer : GetWindowLongPtrA(window, DWLP_MSGRESULT);
  }
  return serveDialog(window, *dialog, message, wParam, lParam);
}
