// How windows begin and end.

#include <algorithm>

#include "platform/base/LastError.h"
#include "platform/gui/windows/Activation.h"
#include "platform/gui/windows/Classes.h"
#include "platform/gui/windows/Foreign.h"
#include "platform/gui/windows/Hooks.h"
#include "platform/gui/windows/Input.h"
#include "platform/gui/windows/Menus.h"
#include "platform/gui/windows/MessageQueue.h"
#include "platform/gui/windows/Painting.h"
#include "platform/gui/windows/Place.h"
#include "platform/gui/windows/Stack.h"
#include "platform/gui/windows/Tree.h"
#include "platform/sync/Wait.h"

namespace platform {
namespace {

/// Where and how large a window is whose program leaves that to us.
void chooseDefaults(CREATESTRUCTA& wanted) {
  // x speaks for y and cx for cy: a default in y or cy alone is not looked at. On a screen of 1600
  // by 1200 a window that leaves both open gets the corner 200, 150 and the size 1200 by 900,
  // which centres it.
  if (wanted.x != CW_USEDEFAULT && wanted.cx != CW_USEDEFAULT) return;
  const int width = GetSystemMetrics(SM_CXSCREEN), height = GetSystemMetrics(SM_CYSCREEN);
  if (wanted.x == CW_USEDEFAULT) wanted.x = width / 8, wanted.y = height / 8;
  if (wanted.cx == CW_USEDEFAULT) wanted.cx = width * 3 / 4, wanted.cy = height * 3 / 4;
}

/// Puts it into the tree. False when its parent has gone.
bool link(const WindowRef& window, const CREATESTRUCTA& wanted) {
  // The handle is made from this process's number, so there must be one first. It is fetched
  // before the hold because the first call locks a folder and starts the thread that listens for
  // other processes.
  DWORD process = joinProcesses();
  if (!process) return fail(ERROR_NOT_ENOUGH_MEMORY);
  beforeRest(showPictures);
  WindowsHold hold;
  Window* parent = windows().find(wanted.hwndParent);
  // Looked up under the same hold that links the window in, so the parent cannot go in between.
  // Only a child needs it: any other window whose parent is not found simply has no owner.
  if (wanted.style & WS_CHILD && !parent) return fail(ERROR_INVALID_WINDOW_HANDLE);
  if (wanted.style & WS_CHILD)
    window->parent = parent;
  else if (parent)
    window->owner = topLevelOf(*parent).handle;
  // From here on other threads can find the window, so make() has filled it in before. The
  // siblings keep a bare pointer, which end() has to take out again through unlink().
  window->handle = windows().newHandle(process);
  windows().byHandle[window->handle] = window;
  siblingsOf(*window).push_back(window.get());
  if (!window->parent) stack(*window, HWND_TOP);
  return true;
}

// Null when the class is unknown or link() refuses; both leave the reason as the last error.
WindowRef make(const CREATESTRUCTA& wanted) {
  auto window = std::make_shared<Window>();
  window->kind = findClass(wanted.lpszClass, wanted.hInstance);
  if (!window->kind) return fail<WindowRef>(ERROR_CANNOT_FIND_WND_CLASS);
  window->thread = GetCurrentThreadId();
  window->queue = MessageQueue::own();
  {
    WindowsHold hold;
    window->procedure = window->kind->given.lpfnWndProc;
    // Not visible yet, whatever was asked for: CreateWindowExA shows it through show() once
    // WM_NCCREATE and WM_CREATE have gone well.
    window->style = static_cast<DWORD>(wanted.style) & ~WS_VISIBLE;
    window->extendedStyle = wanted.dwExStyle;
    window->instance = wanted.hInstance;
    window->id = wanted.style & WS_CHILD ? reinterpret_cast<LONG_PTR>(wanted.hMenu) : 0;
    window->extra.resize(static_cast<size_t>(window->kind->given.cbWndExtra));
    // A negative size counts as 0: x = 10 with cx = -5 gives a right edge of 10, so the area never
    // turns inside out.
    window->area = {wanted.x, wanted.y, wanted.x + std::max(0, wanted.cx), wanted.y + std::max(0, wanted.cy)};
    // So it can be found by its title before it has had a message.
    window->title = wanted.lpszName ? wanted.lpszName : "";
  }
  return link(window, wanted) ? window : nullptr;
}

/// The size as it is, which the window may have changed itself meanwhile.
void tellPlace(const WindowRef& window) {
  RECT client{};
  GetClientRect(window->handle, &client);
  raster::Point corner;
  {
    WindowsHold hold;
    corner = window->area.corner() + clientArea(*window).corner();
  }
  window->call(WM_SIZE, SIZE_RESTORED, MAKELONG(client.right, client.bottom));
  // The casts keep the low 16 bits, so a corner left of or above the origin survives: -5 travels
  // as 0xFFFB.
  window->call(WM_MOVE, 0, MAKELONG(static_cast<WORD>(corner.x), static_cast<WORD>(corner.y)));
}

void end(const WindowRef& window);

/// Ends what `choose` finds until it finds no more. Windows of another thread, which may be busy, go when that has
/// time.
template <class Choose>
void endAll(Choose choose) {
  // Each round searches anew, because ending a window runs its procedure, which may end or create
  // others and so change the list.
  for (;;) {
    WindowRef next;
    {
      WindowsHold hold;
      Window* found = choose();
      if (!found) return;
      next = found->shared_from_this();
      // Marked under the hold that found it, so `choose` passes over it next time. A window of
      // another thread stays in the list until that thread gets to it; without the mark this loop
      // would find it for ever.
      next->isLeft = true;
    }
    if (next->thread == GetCurrentThreadId())
      end(next);
    else
      laterOnThreadOf(next, [next] { end(next); });
  }
}

/// WM_DESTROY while the children still live, then they, then WM_NCDESTROY: the very last message, in which the object
/// behind the window may delete itself.
void end(const WindowRef& window) {
  {
    // A procedure may call DestroyWindow again from within WM_DESTROY. That inner call finds
    // isEnding set and returns, so the messages below come once.
    WindowsHold hold;
    if (window->isEnding || window->isGone) return;
    window->isEnding = true;
  }
  endAll([&]() -> Window* {
    windowsLock.assertHeld();
    for (Window* other : windows().topLevels)
      if (other->owner == window->handle && !other->isLeft) return other;
    return nullptr;
  });
  show(window, SW_HIDE);
  window->call(WM_DESTROY, 0, 0);
  endAll([&]() -> Window* {
    windowsLock.assertHeld();
    for (Window* child : window->children)
      if (!child->isLeft) return child;
    return nullptr;
  });
  dropFocusWithin(window);
  leave(window);
  window->call(WM_NCDESTROY, 0, 0);
  window->queue->forget(window->handle);
  HMENU menu;
  {
    // Asked again, since the messages above ran foreign code and the window may be gone by now.
    // The menu is only read under the hold and destroyed after it.
    WindowsHold hold;
    menu = window->top.systemMenu;
    if (!window->isGone) unlink(*window);
  }
  if (menu) DestroyMenu(menu);
  stageHasChanged();
}

}  // namespace
}  // namespace platform

using namespace platform;

HWND WINAPI CreateWindowExA(DWORD extendedStyle, LPCSTR className, LPCSTR title, DWORD style, int x, int y,
                            int width, int height, HWND parent, HMENU menu, HINSTANCE instance,
                            LPVOID parameter) {
  // Neither child nor popup means an overlapped window, which has a caption even if its style was
  // 0.
  if (!(style & (WS_CHILD | WS_POPUP))) style |= WS_CAPTION | WS_CLIPSIBLINGS;
  CREATESTRUCTA wanted{
      parameter, instance,  menu,         parent, height, width, y, x, static_cast<LONG>(style),
      title,     className, extendedStyle};
  chooseDefaults(wanted);
  WindowRef window = make(wanted);
  if (!window) return nullptr;
  const HWND handle = window->handle;
  const auto description = reinterpret_cast<LPARAM>(&wanted);
  // The first refusal ends the row: after a no from the hook not even WM_NCCREATE is sent.
  // WM_NCCREATE refuses with 0, WM_CREATE with -1. The window is already in the tree then, so it
  // has to go through end() and not just be dropped.
  if (!hookCreation(handle, wanted, HWND_TOP) || !window->call(WM_NCCREATE, 0, description) ||
      window->call(WM_CREATE, 0, description) == -1) {
    end(window);
    return nullptr;
  }
  tellPlace(window);
  if (style & WS_VISIBLE && !window->isGone) show(window, style & WS_MINIMIZE ? SW_MINIMIZE : SW_SHOWNORMAL);
  // The window may have destroyed itself in one of its first messages; the caller must not get a
  // dead handle.
  return window->isGone ? nullptr : handle;
}

BOOL WINAPI DestroyWindow(HWND handle) {
  auto window = findOwnThreadsWindow(handle);
  if (!window) return FALSE;
  end(window);
  return TRUE;
}

BOOL WINAPI IsWindow(HWND handle) {
  WindowsHold hold;
  return windows().find(handle) != nullptr;
}
