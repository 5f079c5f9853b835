// Questions about the tree.

#include <algorithm>

#include "platform/base/LastError.h"
#include "platform/gui/windows/Foreign.h"
#include "platform/gui/windows/Painting.h"
#include "platform/gui/windows/Pictures.h"
#include "platform/gui/windows/Tree.h"

using namespace platform;

namespace {

/// The window is looked up again for each: procedures may destroy what they like.
BOOL callForAll(const std::vector<HWND>& all, WNDENUMPROC procedure, LPARAM parameter) {
  for (HWND window : all)
    if (IsWindow(window) && !procedure(window, parameter)) return FALSE;
  return TRUE;
}

}  // namespace

HWND WINAPI GetParent(HWND handle) {
  auto window = findWindow(handle);
  if (!window) return nullptr;
  WindowsHold hold;
  return window->parent ? window->parent->handle : window->owner;
}

HWND WINAPI GetWindow(HWND handle, UINT which) {
  auto window = findWindow(handle);
  if (!window) return nullptr;
  WindowsHold hold;
  if (which == GW_OWNER) return window->owner;
  if (which == GW_CHILD) return window->children.empty() ? nullptr : window->children.front()->handle;
  const auto& all = siblingsOf(*window);
  auto place = std::ranges::find(all, window.get());
  switch (which) {
    case GW_HWNDFIRST:
      return all.front()->handle;
    case GW_HWNDLAST:
      return all.back()->handle;
    case GW_HWNDNEXT:
      return place + 1 < all.end() ? place[1]->handle : nullptr;
    case GW_HWNDPREV:
      return place != all.begin() ? place[-1]->handle : nullptr;
    default:
      return fail<HWND>(ERROR_INVALID_PARAMETER);
  }
}

BOOL WINAPI IsChild(HWND parent, HWND handle) {
  WindowsHold hold;
  Window *outer = windows().find(parent), *inner = windows().find(handle);
  return outer && inner && inner != outer && isWithin(*inner, *outer);
}

// There is none: what lies behind all windows is the screen's.
HWND WINAPI GetDesktopWindow() {
  return nullptr;
}

HWND WINAPI GetDlgItem(HWND handle, int id) {
  auto window = findWindow(handle);
  if (!window) return nullptr;
  WindowsHold hold;
  auto found = std::ranges::find_if(window->children, [&](Window* child) {
    windowsLock.assertHeld();
    return static_cast<int>(child->id) == id;
  });
  return found == window->children.end() ? fail<HWND>(ERROR_CONTROL_ID_NOT_FOUND) : (*found)->handle;
}

int WINAPI GetDlgCtrlID(HWND handle) {
  return static_cast<int>(GetWindowLongPtrA(handle, GWLP_ID));
}

BOOL WINAPI EnumWindows(WNDENUMPROC procedure, LPARAM parameter) {
  std::vector<HWND> all;
  {
    WindowsHold hold;
    for (Window* window : windows().topLevels) all.push_back(window->handle);
  }
  return callForAll(all, procedure, parameter);
}

BOOL WINAPI EnumChildWindows(HWND handle, WNDENUMPROC procedure, LPARAM parameter) {
  auto window = findWindow(handle);
  if (!window) return FALSE;
  std::vector<HWND> all;
  {
    WindowsHold hold;
    std::function<void(const Window&)> add = [&](const Window& outer) {
      windowsLock.assertHeld();
      for (Window* child : outer.children) {
        all.push_back(child->handle);
        add(*child);
      }
    };
    add(*window);
  }
  return callForAll(all, procedure, parameter);
}

DWORD WINAPI GetWindowThreadProcessId(HWND handle, LPDWORD process) {
  auto window = findWindow(handle);
  if (!window) return 0;
  if (process) *process = GetCurrentProcessId();
  return window->thread;
}
