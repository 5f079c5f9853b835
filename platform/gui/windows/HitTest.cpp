/*
 * Finds the window that a point on the screen belongs to, and tells a window when the pointer has
 * left it. A search picks the top-level window first, then collects candidates inside it under the
 * lock, and asks them with WM_NCHITTEST only after letting go. A capture comes before all that in
 * targetOf(). checkWatcher() runs the same search for the one window that asked for WM_MOUSELEAVE.
 */
#include "platform/gui/windows/HitTest.h"

#include "platform/base/LastError.h"
#include "platform/gui/windows/Activation.h"
#include "platform/gui/windows/Input.h"
#include "platform/gui/windows/Tree.h"

namespace platform {
namespace {

using raster::Point;

/// `point` counts like the window's area.
bool covers(const Window& window, Point point) NEEDS_LOCK(windowsLock) {
  // The shape counts from the window's own corner: for an area that begins at 100, 50 the point
  // 110, 55 is looked up as 10, 5.
  const raster::Rect area = seenArea(window);
  return window.has(WS_VISIBLE) && area.contains(point) &&
         (!window.shape || window.shape->contains(point - area.corner()));
}

/// All that could get the mouse, the best first. A disabled control hides what lies below it, all but its parent.
void collectAt(const Window& window, Point point, std::vector<HWND>& found) NEEDS_LOCK(windowsLock) {
  const raster::Rect client = clientArea(window);
  const Point inWindow = point - window.area.corner();
  if (client.contains(inWindow) && !(!window.parent && window.has(WS_MINIMIZE)))
    for (Window* child : window.children) {
      if (!covers(*child, inWindow - client.corner())) continue;
      if (child->has(WS_DISABLED)) break;
      collectAt(*child, inWindow - client.corner(), found);
    }
  // Added after its children, so the innermost window comes first. The list is never empty, which
  // windowAt() relies on when it takes the front.
  found.push_back(window.handle);
}

}  // namespace

HWND topLevelAt(Point point) {
  WindowsHold hold;
  for (Window* top : windows().topLevels)
    if (covers(*top, point)) return top->handle;
  return nullptr;
}

Target windowAt(Point point) {
  std::vector<HWND> found;
  {
    WindowsHold hold;
    // topLevelAt() takes the hold a second time within this one, so that `top` cannot go between
    // the search and its use.
    Window* top = windows().find(topLevelAt(point));
    if (!top || top->has(WS_DISABLED)) return {};
    collectAt(*top, point, found);
    // Windows of another thread are not asked, as that would mean waiting for it; the best
    // candidate counts as hit in its client area.
    if (top->thread != GetCurrentThreadId()) return {found.front(), HTCLIENT};
  }
  for (HWND window : found) {
    auto part = static_cast<int>(SendMessageA(
        window, WM_NCHITTEST, 0, MAKELONG(static_cast<WORD>(point.x), static_cast<WORD>(point.y))));
    if (part != HTTRANSPARENT) return {window, part};
  }
  return {};
}

Target targetOf(Point point) {
  {
    WindowsHold hold;
    if (attention().capture) return {attention().capture, HTCLIENT};
  }
  return windowAt(point);
}

void checkWatcher() {
  HWND watcher;
  Point pointer;
  {
    WindowsHold hold;
    watcher = devices().watcher;
    pointer = devices().pointer;
  }
  if (!watcher) return;
  Target target = windowAt(pointer);
  if (target.window == watcher && target.part == HTCLIENT) return;
  {
    WindowsHold hold;
    // Cleared before the message is posted: one request brings one WM_MOUSELEAVE, and the window
    // has to ask again.
    devices().watcher = nullptr;
  }
  PostMessageA(watcher, WM_MOUSELEAVE, 0, 0);
}

}  // namespace platform

using namespace platform;

HWND WINAPI WindowFromPoint(POINT point) {
  return windowAt({point.x, point.y}).window;
}

BOOL WINAPI TrackMouseEvent(LPTRACKMOUSEEVENT request) {
  if (!request || !(request->dwFlags & TME_LEAVE)) return fail(ERROR_INVALID_PARAMETER);
  if (!findWindow(request->hwndTrack)) return FALSE;
  {
    WindowsHold hold;
    devices().watcher = request->dwFlags & TME_CANCEL ? nullptr : request->hwndTrack;
  }
  // The pointer may be outside already, and then the message is due at once.
  checkWatcher();
  return TRUE;
}
