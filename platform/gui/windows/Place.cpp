#include "platform/gui/windows/Place.h"

#include <algorithm>

#include "platform/base/LastError.h"
#include "platform/gui/gdi/DeviceContext.h"
#include "platform/gui/screen/Stage.h"
#include "platform/gui/windows/Activation.h"
#include "platform/gui/windows/HitTest.h"
#include "platform/gui/windows/Painting.h"
#include "platform/gui/windows/Reach.h"
#include "platform/gui/windows/Stack.h"
#include "platform/gui/windows/Tree.h"

namespace platform {
namespace {

using raster::Rect;
using raster::Region;

/// What a change has done to the window, and what it asks for.
struct Change {
  Rect before, after;
  bool wasVisible, isVisible;
  bool isRestacked;
  bool isAboveAll;  // now also above the windows of other programs

  bool isMoved() const { return before.corner() != after.corner(); }
  bool isSized() const { return before.width() != after.width() || before.height() != after.height(); }
};

Rect areaAfter(const Window& window, const WINDOWPOS& to) NEEDS_LOCK(windowsLock) {
  raster::Point corner = to.flags & SWP_NOMOVE ? window.area.corner() : raster::Point{to.x, to.y};
  int width = to.flags & SWP_NOSIZE ? window.area.width() : std::max(0, to.cx);
  int height = to.flags & SWP_NOSIZE ? window.area.height() : std::max(0, to.cy);
  return {corner.x, corner.y, corner.x + width, corner.y + height};
}

Change changeTo(Window& window, const WINDOWPOS& to) NEEDS_LOCK(windowsLock) {
  Change change{window.area, window.area, window.has(WS_VISIBLE), false, false, false};
  window.area = areaAfter(window, to);
  if (!(to.flags & SWP_NOMOVE)) window.top.carried = {};
  if (to.flags & SWP_SHOWWINDOW) window.style |= WS_VISIBLE;
  if (to.flags & SWP_HIDEWINDOW) window.style &= ~WS_VISIBLE;
  change.isRestacked =
      !(to.flags & SWP_NOZORDER) && stack(window, to.hwndInsertAfter, !(to.flags & SWP_NOOWNERZORDER));
  change.after = window.area;
  change.isVisible = window.has(WS_VISIBLE);
  const bool isPutUp = !(to.flags & SWP_NOZORDER) && to.hwndInsertAfter == HWND_TOPMOST;
  // A menu or a tip is topmost, too, but must not pull up its program.
  change.isAboveAll = !window.parent && window.has(WS_VISIBLE | WS_CAPTION) &&
                      window.extendedStyle & WS_EX_TOPMOST && (isPutUp || !change.wasVisible);
  return change;
}

// A picture keeps what was painted, so a top-level window paints only what it gains.
void invalidateGain(Window& window, const Change& change) NEEDS_LOCK(windowsLock) {
  Rect client = clientArea(window);
  Rect old = client;
  old.right += change.before.width() - change.after.width();
  old.bottom += change.before.height() - change.after.height();
  invalidate(window, (Region(client) - Region(old)) + (raster::Point{} - client.corner()), Erase::kAllBelow);
  invalidateFrame(window);
}

void invalidateAfter(Window& window, const Change& change, bool isFrameNew) NEEDS_LOCK(windowsLock) {
  const bool isElsewhere = change.isMoved() || change.isSized() || change.isRestacked;
  if (window.parent && change.wasVisible && (isElsewhere || !change.isVisible))
    invalidateBelow(window, change.before);
  if (!change.isVisible) return;
  if (!change.wasVisible || isFrameNew || (window.parent && isElsewhere))
    invalidateWhole(window);
  else if (change.isSized())
    invalidateGain(window, change);
}

/// Who gets the keys when the window comes up: a disabled one has a dialog that waits for an answer. Null when nobody
/// does.
HWND listenerOf(const Window& window) NEEDS_LOCK(windowsLock) {
  if (!window.has(WS_DISABLED)) return window.handle;
  for (Window* other : windows().topLevels)
    if (other->owner == window.handle && other->thread == window.thread &&
        other->has(WS_VISIBLE | WS_CAPTION))
      return listenerOf(*other);
  return nullptr;
}

/// A window that opens partly outside is moved in, by its own program's place and size.
void bringIntoSight(const Window& window, WINDOWPOS& to) {
  Rect wanted;
  {
    WindowsHold hold;
    if (window.parent || window.has(WS_VISIBLE) || window.has(WS_MINIMIZE) || !window.has(WS_CAPTION)) return;
    wanted = areaAfter(window, to);
  }
  const raster::Point corner = wholeInSight(wanted);
  if (corner == wanted.corner()) return;
  to.x = corner.x;
  to.y = corner.y;
  to.flags &= ~SWP_NOMOVE;
}

}  // namespace

void raise(HWND handle) {
  WindowsHold hold;
  if (Window* top = windows().find(handle); top && stack(*top, HWND_TOP)) stageHasChanged();
}

bool place(const WindowRef& window, WINDOWPOS to) {
  if (!(to.flags & SWP_NOSENDCHANGING)) window->call(WM_WINDOWPOSCHANGING, 0, reinterpret_cast<LPARAM>(&to));
  if (to.flags & SWP_HIDEWINDOW) {
    // It hears that it is left while all that it has still shows.
    leave(window);
    dropFocusWithin(window);
  }
  if (window->isGone) return false;
  if (to.flags & SWP_SHOWWINDOW) bringIntoSight(*window, to);
  Change change;
  bool isTop;
  {
    WindowsHold hold;
    change = changeTo(*window, to);
    isTop = !window->parent;
  }
  if (isTop && change.isVisible) fitPicture(*window);
  if (isTop) stageHasChanged();
  if (change.isAboveAll) screen::rise();
  replaceContexts(*window);
  {
    WindowsHold hold;
    if (!(to.flags & SWP_NOREDRAW)) invalidateAfter(*window, change, to.flags & SWP_FRAMECHANGED);
  }
  checkWatcher();
  to.x = change.after.left;
  to.y = change.after.top;
  to.cx = change.after.width();
  to.cy = change.after.height();
  if (!change.isMoved()) to.flags |= SWP_NOMOVE;
  if (!change.isSized()) to.flags |= SWP_NOSIZE;
  window->call(WM_WINDOWPOSCHANGED, 0, reinterpret_cast<LPARAM>(&to));
  const bool comesUp = !(to.flags & SWP_NOZORDER) || !change.wasVisible;
  if (!isTop || !change.isVisible || !comesUp || to.flags & SWP_NOACTIVATE) return true;
  HWND listener;
  {
    WindowsHold hold;
    listener = listenerOf(*window);
  }
  if (listener) activate(listener, WA_ACTIVE);
  return true;
}

}  // namespace platform

using namespace platform;

BOOL WINAPI SetWindowPos(HWND handle, HWND behind, int x, int y, int width, int height, UINT how) {
  auto window = findWindow(handle);
  if (!window) return FALSE;
  return onThreadOf(window, [=] { return place(window, {handle, behind, x, y, width, height, how}); }) != 0;
}

BOOL WINAPI MoveWindow(HWND handle, int x, int y, int width, int height, BOOL repaint) {
  UINT how = SWP_NOZORDER | SWP_NOACTIVATE | (repaint ? 0 : SWP_NOREDRAW);
  return SetWindowPos(handle, nullptr, x, y, width, height, how) && (!repaint || UpdateWindow(handle));
}

BOOL WINAPI BringWindowToTop(HWND handle) {
  return SetWindowPos(handle, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
}

int WINAPI SetWindowRgn(HWND handle, HRGN shape, BOOL redraw) {
  auto window = findWindow(handle);
  if (!window) return FALSE;
  std::optional<Region> region;
  if (shape && !(region = gdi::regionOf(shape))) return FALSE;
  if (shape) DeleteObject(shape);
  return static_cast<int>(onThreadOf(window, [=] {
    {
      WindowsHold hold;
      if (window->parent && redraw) invalidateBelow(*window, window->area);
      window->shape = region;
      if (region) window->unpainted &= *region + (raster::Point{} - clientArea(*window).corner());
      if (redraw) invalidateWhole(*window);
    }
    stageHasChanged();
    replaceContexts(*window);
    if (redraw) paintNow(window);
    return LRESULT{TRUE};
  }));
}

BOOL WINAPI GetWindowRect(HWND handle, LPRECT rect) {
  auto window = findWindow(handle);
  if (!window || !rect) return FALSE;
  WindowsHold hold;
  raster::Point corner = cornerOnScreen(*window);
  *rect = fromRect(Rect{0, 0, window->area.width(), window->area.height()} + corner);
  return TRUE;
}

BOOL WINAPI GetClientRect(HWND handle, LPRECT rect) {
  auto window = findWindow(handle);
  if (!window || !rect) return FALSE;
  WindowsHold hold;
  Rect client = clientArea(*window);
  *rect = {0, 0, client.width(), client.height()};
  return TRUE;
}

int WINAPI MapWindowPoints(HWND from, HWND to, LPPOINT points, UINT count) {
  raster::Point way;
  WindowsHold hold;
  if (Window* window = windows().find(from)) way = clientOnScreen(*window);
  if (Window* window = windows().find(to)) way = way - clientOnScreen(*window);
  for (POINT& point : std::span(points, count)) point = {point.x + way.x, point.y + way.y};
  return MAKELONG(static_cast<WORD>(way.x), static_cast<WORD>(way.y));
}

BOOL WINAPI ScreenToClient(HWND window, LPPOINT point) {
  if (!findWindow(window) || !point) return FALSE;
  MapWindowPoints(nullptr, window, point, 1);
  return TRUE;
}

BOOL WINAPI ClientToScreen(HWND window, LPPOINT point) {
  if (!findWindow(window) || !point) return FALSE;
  MapWindowPoints(window, nullptr, point, 1);
  return TRUE;
}

BOOL WINAPI AdjustWindowRectEx(LPRECT rect, DWORD style, BOOL, DWORD extendedStyle) {
  if (!rect) return fail(ERROR_INVALID_PARAMETER);
  Window frame;
  WindowsHold hold;
  frame.style = style & ~WS_MINIMIZE;
  frame.extendedStyle = extendedStyle;
  frame.area = {0, 0, 1000, 1000};
  Rect client = clientArea(frame);
  *rect = {rect->left - client.left, rect->top - client.top, rect->right + 1000 - client.right,
           rect->bottom + 1000 - client.bottom};
  return TRUE;
}
