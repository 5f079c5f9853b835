// Dialogs that a program waits for.

#include <cstdio>

#include "platform/base/LastError.h"
#include "platform/gui/dialogs/Dialog.h"
#include "platform/gui/screen/Stage.h"
#include "platform/gui/windows/Menus.h"

namespace platform {
namespace {

// The owner may be given as a control or a page; what has to be disabled is the window around it.
// Null stays null.
HWND topLevel(HWND window) {
  while (window && GetWindowLongA(window, GWL_STYLE) & WS_CHILD) window = GetParent(window);
  return window;
}

std::string textOf(HWND window) {
  std::string text(GetWindowTextLengthA(window), '\0');
  text.resize(GetWindowTextA(window, text.data(), static_cast<int>(text.size()) + 1));
  return text;
}

// A message box brings its default answer in unasked and is ended with it. Other dialogs bring 0
// and get a cancel command first, so that their own procedure can react; if that does not end
// them, EndDialog does.
void answerForNobody(HWND window, const std::shared_ptr<Dialog>& dialog, INT_PTR unasked) {
  screen::showChanges();
  std::string question = textOf(window);
  if (unasked) question += ": " + textOf(GetDlgItem(window, kMessageText));
  fprintf(stderr, "Nobody is there to answer \"%s\"\n", question.c_str());
  if (!unasked)
    SendMessageA(window, WM_COMMAND, IDCANCEL, reinterpret_cast<LPARAM>(GetDlgItem(window, IDCANCEL)));
  if (!dialog->isOver) EndDialog(window, unasked ? unasked : IDCANCEL);
}

void serve(HWND window, const std::shared_ptr<Dialog>& dialog, INT_PTR unasked) {
  const bool isAnybodyThere = screen::isAnybodyThere();
  while (!dialog->isOver) {
    // While there is a display, what was found at the start holds. Once it has gone, message boxes
    // are no longer waited for, and other dialogs only as long as they are at work.
    const bool isAnswered = screen::hasDisplayGone() ? !unasked && isAtWork(window) : isAnybodyThere;
    MSG message;
    // Messages already waiting are served first. Only when there are none is the answer given, as
    // GetMessageA might then wait for a person who never comes.
    if (!isAnswered && !PeekMessageA(&message, nullptr, 0, 0, PM_NOREMOVE)) {
      answerForNobody(window, dialog, unasked);
      continue;
    }
    if (GetMessageA(&message, nullptr, 0, 0) <= 0) {
      PostQuitMessage(static_cast<int>(message.wParam));  // it is meant for the program's own loop
      return;
    }
    // Message hooks come before the dialog's keys. What is left, say for windows outside the
    // dialog, is dispatched as usual.
    if (CallMsgFilterA(&message, MSGF_DIALOGBOX) || IsDialogMessageA(window, &message)) continue;
    TranslateMessage(&message);
    DispatchMessageA(&message);
  }
}

/// A worker ends its dialog so.
bool endOnItsThread(HWND window, INT_PTR result) {
  DWORD process = 0;
  const DWORD thread = GetWindowThreadProcessId(window, &process);
  // On its own thread a window without dialog state is no dialog, so only windows of other threads
  // in this process pass.
  if (!thread || thread == GetCurrentThreadId() || process != GetCurrentProcessId())
    return fail(ERROR_INVALID_WINDOW_HANDLE);
  return PostMessageA(window, kEndDialog, static_cast<WPARAM>(result), 0);
}

}  // namespace

// The state is held here in dialog, so the result can still be read after the window is destroyed.
INT_PTR runDialog(HWND window, HWND owner, LPARAM parameter, INT_PTR unasked) {
  auto dialog = findDialog(window);
  owner = topLevel(owner);
  // An owner that was already disabled is not noted, so it stays disabled afterwards: whoever
  // disabled it has to enable it.
  if (owner && IsWindowEnabled(owner)) {
    dialog->disabledOwner = owner;
    EnableWindow(owner, FALSE);
  }
  startDialog(window, parameter, true);
  serve(window, dialog, unasked);
  // When WM_QUIT breaks the loop, EndDialog has not done this. It comes before DestroyWindow
  // because a disabled owner could not become active in the dialog's place.
  dialog->enableOwner();
  if (IsWindow(window)) DestroyWindow(window);
  return dialog->result;
}

}  // namespace platform

using namespace platform;

INT_PTR WINAPI DialogBoxIndirectParamA(HINSTANCE instance, LPCDLGTEMPLATEA dialog, HWND owner,
                                       DLGPROC procedure, LPARAM parameter) {
  auto plan = DialogPlan::read(dialog);
  HWND window = plan ? buildDialog(*plan, instance, owner, procedure) : nullptr;
  return window ? runDialog(window, owner, parameter) : -1;
}

// Only marks the dialog as over and hides it. The loop in serve then stops, and runDialog destroys
// the window, so a handler may go on using it after this call.
BOOL WINAPI EndDialog(HWND window, INT_PTR result) {
  auto dialog = findDialog(window);
  if (!dialog) return endOnItsThread(window, result);
  dialog->result = result;
  dialog->isOver = true;
  dialog->enableOwner();
  ShowWindow(window, SW_HIDE);
  // Its loop may be serving another thread's message in the middle of its wait, and looks only when one of its own
  // comes.
  PostMessageA(window, WM_NULL, 0, 0);
  return TRUE;
}
