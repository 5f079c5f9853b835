// Showing, hiding and minimising.

#include <algorithm>

#include "platform/gui/screen/Screens.h"
#include "platform/gui/windows/Activation.h"
#include "platform/gui/windows/Painting.h"
#include "platform/gui/windows/Place.h"
#include "platform/gui/windows/Tree.h"

namespace platform {
namespace {

constexpr UINT kStay = SWP_NOMOVE | SWP_NOSIZE;

/// The first free one of the places along the screen's lower edge.
raster::Rect minimisedPlace(const raster::Rect& free) NEEDS_LOCK(windowsLock) {
  const int width = GetSystemMetrics(SM_CXMINIMIZED), height = GetSystemMetrics(SM_CYMINIMIZED);
  for (int left = free.left;; left += width) {
    raster::Rect place{left, free.bottom - height, left + width, free.bottom};
    auto isThere = [&](Window* window) {
      windowsLock.assertHeld();
      return window->has(WS_VISIBLE | WS_MINIMIZE) && window->area == place;
    };
    if (std::ranges::none_of(windows().topLevels, isThere)) return place;
  }
}

void minimise(const WindowRef& window, UINT flags) {
  leave(window);
  RECT now{};
  GetWindowRect(window->handle, &now);
  const raster::Rect free = screen::freeAreaAt({now.left, now.top});
  raster::Rect place;
  {
    WindowsHold hold;
    if (window->parent || window->has(WS_MINIMIZE)) return;
    window->top.restored = window->area;
    place = minimisedPlace(free);
    window->style |= WS_MINIMIZE;
  }
  dropFocusWithin(window);
  platform::place(window, {window->handle, HWND_BOTTOM, place.left, place.top, place.width(), place.height(),
                           flags | SWP_NOACTIVATE | SWP_FRAMECHANGED});
}

void restore(const WindowRef& window, UINT flags) {
  raster::Rect place;
  bool wasActive;
  {
    WindowsHold hold;
    wasActive = attention().active == window->handle;
    place = window->top.restored;
    window->style &= ~WS_MINIMIZE;
  }
  platform::place(window, {window->handle, HWND_TOP, place.left, place.top, place.width(), place.height(),
                           flags | SWP_FRAMECHANGED});
  if (wasActive) welcomeBack(window->handle);
}

}  // namespace

bool show(const WindowRef& window, int how) {
  bool wasVisible, isMinimised, isChild;
  {
    WindowsHold hold;
    wasVisible = window->has(WS_VISIBLE);
    isMinimised = !window->parent && window->has(WS_MINIMIZE);
    isChild = window->parent;
  }
  const bool isHiding = how == SW_HIDE;
  if (wasVisible == !isHiding && (isHiding || how == SW_SHOW || how == SW_SHOWNA)) return wasVisible;
  if (wasVisible == isHiding) window->call(WM_SHOWWINDOW, !isHiding, 0);
  if (window->isGone) return wasVisible;
  if (isHiding) {
    place(window,
          {window->handle, nullptr, 0, 0, 0, 0, kStay | SWP_HIDEWINDOW | SWP_NOZORDER | SWP_NOACTIVATE});
    return wasVisible;
  }
  const bool isQuiet = isChild || how == SW_SHOWNOACTIVATE || how == SW_SHOWNA;
  const UINT flags = SWP_SHOWWINDOW | (isQuiet ? SWP_NOACTIVATE | (isChild ? SWP_NOZORDER : 0) : 0);
  if (how == SW_MINIMIZE || how == SW_SHOWMINIMIZED || how == SW_SHOWMINNOACTIVE)
    minimise(window, flags);
  else if (isMinimised && how != SW_SHOW && how != SW_SHOWNA)
    restore(window, flags);
  else
    place(window, {window->handle, HWND_TOP, 0, 0, 0, 0, flags | kStay});
  return wasVisible;
}

}  // namespace platform

using namespace platform;

BOOL WINAPI ShowWindow(HWND handle, int how) {
  auto window = findWindow(handle);
  return window && onThreadOf(window, [=] { return show(window, how); });
}

BOOL WINAPI IsWindowVisible(HWND handle) {
  auto window = findWindow(handle);
  if (!window) return FALSE;
  WindowsHold hold;
  for (Window* next = window.get(); next; next = next->parent)
    if (!next->has(WS_VISIBLE)) return FALSE;
  return TRUE;
}

BOOL WINAPI IsIconic(HWND handle) {
  auto window = findWindow(handle);
  WindowsHold hold;
  return window && window->has(WS_MINIMIZE);
}
