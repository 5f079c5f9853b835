#include "platform/gui/windows/Activation.h"

#include <utility>

#include "platform/base/Immortal.h"
#include "platform/gui/gdi/Palettes.h"
#include "platform/gui/screen/Front.h"
#include "platform/gui/screen/Stage.h"
#include "platform/gui/windows/Input.h"
#include "platform/gui/windows/Place.h"
#include "platform/gui/windows/Tree.h"

namespace platform {
namespace {

/// Of this thread's windows at once; of others when they next look for messages, for nobody waits for a busy one.
void tell(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  WindowRef window = findWindow(handle);
  if (!window) return;
  if (window->thread == GetCurrentThreadId())
    window->call(message, wParam, lParam);
  else
    laterOnThreadOf(window, [=] { window->call(message, wParam, lParam); });
}

HWND activeWindow() {
  WindowsHold hold;
  return attention().active;
}

LPARAM asParameter(HWND window) {
  return reinterpret_cast<LPARAM>(window);
}

bool isMinimised(HWND handle) {
  WindowsHold hold;
  Window* window = windows().find(handle);
  return window && window->has(WS_MINIMIZE);
}

/// Whom the keys go to when the window has just become active and has not said so itself.
HWND heirOfFocus(HWND top) {
  WindowsHold hold;
  Window* window = windows().find(top);
  if (!window) return nullptr;
  Window* focused = windows().find(attention().focus);
  if (focused && isWithin(*focused, *window)) return nullptr;
  Window* last = windows().find(window->top.lastFocus);
  return last && isWithin(*last, *window) && isSeen(*last) && isEnabled(*last) ? last->handle : top;
}

/// Tells the active window so, and gives the keys to what had them there last. A minimised one keeps them from all
/// others.
void greet(HWND active, WORD how, HWND old) {
  const bool hasFocus = !isMinimised(active);
  tell(active, WM_ACTIVATE, MAKELONG(how, !hasFocus), asParameter(old));
  if (activeWindow() != active) return;
  if (gdi::screenHasPalette()) tell(active, WM_QUERYNEWPALETTE, 0, 0);
  // Some windows swallow WM_ACTIVATE: the default handling cannot do this.
  if (!hasFocus)
    SetFocus(nullptr);
  else if (HWND control = heirOfFocus(active)) {
    SendMessageA(control, BM_SETDONTCLICK, TRUE, 0);
    SetFocus(control);
    SendMessageA(control, BM_SETDONTCLICK, FALSE, 0);
  }
}

/// What becomes active when this one goes: its owner, else the next below it, of the same thread if there is one.
HWND successorOf(const Window& window) NEEDS_LOCK(windowsLock) {
  auto canBe = [](const Window& other) {
    windowsLock.assertHeld();
    return other.has(WS_VISIBLE) && !other.has(WS_DISABLED) && !(other.extendedStyle & WS_EX_NOACTIVATE);
  };
  Window* owner = windows().find(window.owner);
  if (owner && canBe(*owner)) return owner->handle;
  HWND next = nullptr;
  for (Window* other : windows().topLevels) {
    if (other == &window || !canBe(*other)) continue;
    if (other->thread == window.thread) return other->handle;
    if (!next) next = other->handle;
  }
  return next;
}

/// Only that one can give it the focus. What is active by then stays so.
void activateOnItsThread(HWND next) {
  auto window = next ? findWindow(next) : nullptr;
  if (!window || window->thread == GetCurrentThreadId()) return activate(next, WA_ACTIVE);
  activate(nullptr, WA_ACTIVE);
  laterOnThreadOf(window, [next] {
    if (!activeWindow()) activate(next, WA_ACTIVE);
  });
}

void tellAll(UINT message, WPARAM wParam, HWND except = nullptr) {
  std::vector<HWND> all;
  {
    WindowsHold hold;
    for (Window* top : windows().topLevels)
      if (top->handle != except) all.push_back(top->handle);
  }
  for (HWND window : all) tell(window, message, wParam, 0);
}

}  // namespace

Attention& attention() {
  return immortal<Attention>();
}

// Which thread is in front instead, or was, nobody knows here.
bool tellOfFront(bool isInFront) {
  {
    WindowsHold hold;
    if (std::exchange(attention().isInFront, isInFront) == isInFront) return false;
  }
  tellAll(WM_ACTIVATEAPP, isInFront);
  return true;
}

// The new window counts as active before the old one hears of it: an old one that hides itself in its handler, as menus
// do, then activates nothing.
void activate(HWND next, WORD how) {
  HWND old;
  {
    WindowsHold hold;
    if (next && !windows().find(next)) return;  // gone before its thread came to this
    old = std::exchange(attention().active, next);
    if (next) attention().suspended = nullptr;
    if (!old) forgetReleasedKeys();
  }
  if (next) raise(next);
  if (old == next) return;
  stageHasChanged();
  if (old) {
    tell(old, WM_NCACTIVATE, FALSE, asParameter(next));
    tell(old, WM_ACTIVATE, WA_INACTIVE, asParameter(next));
  }
  if (activeWindow() != next) return;
  if (!next) {
    SetFocus(nullptr);
    return;
  }
  screen::comeToFront();
  const bool hasKeys = screen::isInFront();
  if (hasKeys) tellOfFront(true);
  if (activeWindow() != next) return;
  tell(next, WM_NCACTIVATE, hasKeys, asParameter(old));
  if (activeWindow() != next) return;
  greet(next, how, old);
}

void suspend() {
  {
    WindowsHold hold;
    // Before it hears of it: a menu closes then, and its owner takes this place.
    if (attention().active) attention().suspended = attention().active;
  }
  activate(nullptr, WA_ACTIVE);
  // Its handler may have opened another window: on a display that one has no keys, elsewhere it is in front with it.
  if (!activeWindow() || !screen::isInFront()) tellOfFront(false);
}

void resume() {
  HWND active, suspended;
  {
    WindowsHold hold;
    active = attention().active;
    suspended = attention().suspended;
  }
  if (!active) return activateOnItsThread(suspended);
  if (tellOfFront(true) && activeWindow() == active) tell(active, WM_NCACTIVATE, TRUE, 0);
}

void welcomeBack(HWND restored) {
  if (activeWindow() == restored) greet(restored, WA_ACTIVE, nullptr);
}

void tellOfPalette(HWND window) {
  tellAll(WM_PALETTECHANGED, reinterpret_cast<WPARAM>(window), window);
}

void leave(const WindowRef& window) {
  HWND next;
  {
    WindowsHold hold;
    if (attention().suspended == window->handle) attention().suspended = successorOf(*window);
    if (attention().active != window->handle) return;
    next = successorOf(*window);
  }
  activateOnItsThread(next);
}

void dropFocusWithin(const WindowRef& window) {
  bool hasFocus, hasCapture;
  {
    WindowsHold hold;
    auto isIn = [&](HWND handle) {
      windowsLock.assertHeld();
      Window* found = windows().find(handle);
      return found && isWithin(*found, *window);
    };
    hasFocus = isIn(attention().focus);
    hasCapture = isIn(attention().capture);
  }
  if (hasCapture) ReleaseCapture();
  if (hasFocus) SetFocus(nullptr);
}

}  // namespace platform

using namespace platform;

HWND WINAPI SetFocus(HWND handle) {
  WindowRef window = handle ? findOwnThreadsWindow(handle) : nullptr;
  if (handle && !window) return nullptr;
  HWND top = nullptr;
  {
    WindowsHold hold;
    if (window && (!isEnabled(*window) || topLevelOf(*window).has(WS_MINIMIZE))) return nullptr;
    if (window) top = topLevelOf(*window).handle;
    if (top && attention().active != top) topLevelOf(*window).top.lastFocus = handle;
  }
  if (top && activeWindow() != top) activate(top, WA_ACTIVE);
  HWND old;
  {
    WindowsHold hold;
    old = attention().focus;
    if (old == handle) return old;
    attention().focus = handle;
    if (Window* left = windows().find(old)) topLevelOf(*left).top.lastFocus = old;
  }
  if (old) tell(old, WM_KILLFOCUS, reinterpret_cast<WPARAM>(handle), 0);
  if (handle && GetFocus() == handle) tell(handle, WM_SETFOCUS, reinterpret_cast<WPARAM>(old), 0);
  return old;
}

namespace {

HWND ifMine(HWND handle) {
  WindowsHold hold;
  Window* window = windows().find(handle);
  return window && window->thread == GetCurrentThreadId() ? handle : nullptr;
}

/// Among the windows of this process.
bool makeActive(HWND handle) {
  WindowRef window = findWindow(handle);
  if (!window) return false;
  {
    WindowsHold hold;
    if (window->parent || window->has(WS_DISABLED)) return false;
  }
  if (window->thread == GetCurrentThreadId())
    activate(handle, WA_ACTIVE);
  else
    laterOnThreadOf(window, [handle] { activate(handle, WA_ACTIVE); });
  return true;
}

}  // namespace

HWND WINAPI GetFocus() {
  WindowsHold hold;
  return ifMine(attention().focus);
}

HWND WINAPI GetActiveWindow() {
  WindowsHold hold;
  return ifMine(attention().active);
}

HWND WINAPI SetActiveWindow(HWND handle) {
  HWND old = GetActiveWindow();
  makeActive(handle);
  return old;
}

HWND WINAPI GetForegroundWindow() {
  return screen::isInFront() ? activeWindow() : nullptr;
}

BOOL WINAPI SetForegroundWindow(HWND handle) {
  if (!makeActive(handle)) return FALSE;
  screen::rise();
  screen::takeKeys();
  return TRUE;
}

HWND WINAPI SetCapture(HWND handle) {
  if (handle && !findOwnThreadsWindow(handle)) return nullptr;
  HWND old;
  {
    WindowsHold hold;
    old = std::exchange(attention().capture, handle);
  }
  // None for who asks for what it has: it would take that for a loss.
  if (old && old != handle) tell(old, WM_CAPTURECHANGED, 0, asParameter(handle));
  return old;
}

BOOL WINAPI ReleaseCapture() {
  if (GetCapture()) SetCapture(nullptr);
  return TRUE;
}

HWND WINAPI GetCapture() {
  WindowsHold hold;
  return ifMine(attention().capture);
}
