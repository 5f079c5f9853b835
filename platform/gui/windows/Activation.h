#pragma once
// Which window is active and which control has the keyboard. There is one of each in a process; GetFocus and its
// sisters answer only the thread whose window it is.
//
// Old and new window hear of a change in this order:
//
//   old: WM_NCACTIVATE 0, WM_ACTIVATE 0     new: WM_NCACTIVATE 1, WM_ACTIVATE 1 or 2     WM_KILLFOCUS, WM_SETFOCUS
//
// When another process comes to the front, or goes from there to this one, all top-level windows get WM_ACTIVATEAPP,
// too: after WM_ACTIVATE 0, and before WM_NCACTIVATE 1.
//
// A window can also become active while another process has the keys, as dialogs do that open by themselves. All in it
// goes on as usual, but it gets WM_NCACTIVATE 0, and looks left: WM_ACTIVATEAPP and WM_NCACTIVATE 1 come with the keys.
//
// Any of their handlers may take its time, activate another window, hide or destroy one: after each we look again.

#include "platform/gui/windows/Window.h"

namespace platform {

struct Attention {
  HWND active GUARDED_BY(windowsLock) = nullptr;
  HWND focus GUARDED_BY(windowsLock) = nullptr;
  HWND capture GUARDED_BY(windowsLock) = nullptr;
  /// Active until another process came to the front; active again when this one does.
  HWND suspended GUARDED_BY(windowsLock) = nullptr;
  /// What WM_ACTIVATEAPP said last.
  bool isInFront GUARDED_BY(windowsLock) = false;
};
Attention& attention();

/// Makes a top-level window active, on its own thread; null: none is any more. `how`: WA_ACTIVE or WA_CLICKACTIVE.
void activate(HWND top, WORD how);
/// This process has come to the front, or another one. Windows hear only of a change: else false.
bool tellOfFront(bool isInFront);
/// Another process comes to the front: the active window is left until this one does again.
void suspend();
/// This one does: what was left becomes active, unless something else did meanwhile.
void resume();
/// What was minimised has its place again. If it was active already, it only now gets the focus, behind another
/// WM_ACTIVATE.
void welcomeBack(HWND restored);
/// On a screen of 256 colours the window in front has taken others: all other top-level windows hear of it.
void tellOfPalette(HWND window);
/// The window is about to be hidden, or to go: another one becomes active if it was.
void leave(const WindowRef& window);
/// It is disabled, hidden or gone: neither it nor what lies in it keeps the focus or the mouse.
void dropFocusWithin(const WindowRef& window);

}  // namespace platform
