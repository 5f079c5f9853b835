/*
 * Keeps account of what is unpainted in each window and gets it painted. Invalidating adds to a
 * window's region or marks its frame, and wakes the queue of its thread; that thread then asks
 * nextUnpainted() for a window to send WM_PAINT to, while paintNow() calls the handlers without
 * waiting for that. BeginPaint takes the region off the window, and the program draws what it
 * held. These marks are guarded by the windows lock, which is let go before a handler is called,
 * since handlers come back in here.
 */
#include "platform/gui/windows/Painting.h"

#include <utility>

#include "platform/base/LastError.h"
#include "platform/gui/gdi/DeviceContext.h"
#include "platform/gui/windows/Pictures.h"
#include "platform/gui/windows/Tree.h"

namespace platform {
namespace {

using raster::Rect;
using raster::Region;

bool isUnpainted(const Window& window) NEEDS_LOCK(windowsLock) {
  return window.isFrameUnpainted || !window.unpainted.isEmpty();
}

bool hasFrame(const Window& window) NEEDS_LOCK(windowsLock) {
  // The client area is given from the window's corner, so a window without a frame has one that
  // starts at 0, 0 and is as large as the window.
  return clientArea(window) != Rect{0, 0, window.area.width(), window.area.height()};
}

Rect clientFromItself(const Window& window) NEEDS_LOCK(windowsLock) {
  Rect client = clientArea(window);
  return {0, 0, client.width(), client.height()};
}

void paintFrame(const WindowRef& window) {
  {
    WindowsHold hold;
    // The mark is taken off before the handler runs: a frame invalidated meanwhile stays marked,
    // and a second caller finds nothing to do.
    if (!std::exchange(window->isFrameUnpainted, false)) return;
  }
  window->call(WM_NCPAINT, 1, 0);
}

}  // namespace

// A window of which nothing can be seen has nothing to paint: a menu that slides open begins so.
void invalidate(Window& window, const Region& area, Erase erase) {
  if (!isSeen(window)) return;
  Region mine = area & Region(clientFromItself(window));
  // The shape counts from the window's corner, the region from the client area's. With the client
  // area at 3, 22, the shape's point 10, 30 becomes 7, 8.
  if (window.shape) mine &= *window.shape + (raster::Point{} - clientArea(window).corner());
  if (mine.isEmpty()) return;
  window.unpainted |= mine;
  window.queue->wantPaint();
  if (erase == Erase::kNo) return;
  window.isEraseOwed = true;
  // A window that clips its children does not erase over them, so they can stay as they are.
  // kAllBelow goes on to them regardless.
  if (erase == Erase::kYes && window.has(WS_CLIPCHILDREN)) return;
  for (Window* child : window.children) {
    if (!child->has(WS_VISIBLE) || !mine.touches(child->area)) continue;
    if (hasFrame(*child)) invalidateFrame(*child);
    // From the parent's client area to the child's: for a child at 10, 10 whose client area begins
    // at 2, 2, the parent's 20, 20 becomes 8, 8.
    invalidate(*child, mine + (raster::Point{} - child->area.corner() - clientArea(*child).corner()),
               Erase::kAllBelow);
  }
}

void invalidateFrame(Window& window) {
  // Without a frame there must be no mark, or the window would count as unpainted for nothing.
  if (!isSeen(window) || !hasFrame(window) || (window.shape && window.shape->isEmpty())) return;
  window.isFrameUnpainted = true;
  window.queue->wantPaint();
}

void invalidateWhole(Window& window) {
  invalidateFrame(window);
  invalidate(window, Region(clientFromItself(window)), Erase::kAllBelow);
}

void invalidateBelow(const Window& child, const Rect& area) {
  // The area is in the parent's client coordinates, as the child's own place is. A top-level
  // window has no parent here, and nothing happens.
  if (child.parent) invalidate(*child.parent, Region(area), Erase::kAllBelow);
}

HWND nextUnpainted(const Wanted& wanted) {
  const DWORD thread = GetCurrentThreadId();
  for (;;) {
    WindowRef next;
    {
      WindowsHold hold;
      bool isAnyLeft = false;
      for (Window* top : windows().topLevels) {
        std::vector<Window*> all;
        collect(*top, all);
        for (Window* window : all) {
          if (window->thread != thread || !isUnpainted(*window)) continue;
          // Windows that the caller did not ask for count here too. If the queue were told that
          // all is painted while one of them is left, its WM_PAINT would no longer wake the
          // thread.
          isAnyLeft = true;
          if (!next && wanted.has(window->handle, WM_PAINT)) next = window->shared_from_this();
        }
      }
      if (!isAnyLeft) MessageQueue::own()->allIsPainted();
      if (!next) return nullptr;
      // A frame is painted first, outside the lock, and then the search starts afresh, for the
      // handler may have changed any window. One whose frame alone was unpainted thus gets no
      // WM_PAINT.
      if (!next->isFrameUnpainted) return next->handle;
    }
    paintFrame(next);
  }
}

void paintNow(const WindowRef& outer) {
  std::vector<HWND> all;
  {
    WindowsHold hold;
    // First what lies below and is unpainted there: later it would wipe what is painted now.
    Rect place = outer->area;
    for (Window* below = outer->parent; below; below = below->parent) {
      // The outermost goes to the front, so that painting runs from the bottom up.
      if (!below->has(WS_CLIPCHILDREN) && below->unpainted.touches(place))
        all.insert(all.begin(), below->handle);
      // Carries the place one level outwards, into the client coordinates of the next parent.
      place = place + below->area.corner() + clientArea(*below).corner();
    }
    std::vector<Window*> found;
    collect(*outer, found);
    for (Window* window : found) all.push_back(window->handle);
  }
  // Handles, looked up anew each time: an earlier handler may have destroyed a window or painted
  // it already.
  for (HWND handle : all) {
    WindowRef window;
    {
      WindowsHold hold;
      Window* found = windows().find(handle);
      if (!found || !isUnpainted(*found)) continue;
      window = found->shared_from_this();
    }
    onThreadOf(window, [window] {
      paintFrame(window);
      bool isUnpainted;
      {
        WindowsHold hold;
        // Asked again after the frame: perhaps that was all, or its handler has painted the rest.
        isUnpainted = !window->unpainted.isEmpty();
      }
      return isUnpainted ? window->call(WM_PAINT, 0, 0) : 0;
    });
  }
}

}  // namespace platform

using namespace platform;

namespace {

/// Without a region or rectangle: all of the client area.
Region areaOf(const Window& window, const RECT* rect) NEEDS_LOCK(windowsLock) {
  return Region(rect ? toRect(*rect) : clientFromItself(window));
}

}  // namespace

// First the region is taken off the window, then it erases: what its handler invalidates stays invalid. Nearly every
// dialog answers 0 and works there all the same; then erasing stays owed, and the next WM_PAINT brings it, whatever it
// comes for. But what is owed makes no WM_PAINT by itself: that would never end.
HDC WINAPI BeginPaint(HWND handle, LPPAINTSTRUCT paint) {
  auto window = findWindow(handle);
  if (!window || !paint) return nullptr;
  paintFrame(window);
  Region area;
  bool mustErase;
  {
    WindowsHold hold;
    area = std::exchange(window->unpainted, {});
    mustErase = std::exchange(window->isEraseOwed, false);
  }
  *paint = {};
  paint->rcPaint = fromRect(area.bounds());
  paint->hdc = openContext(window, Part::kClient, &area);
  if (mustErase && !window->call(WM_ERASEBKGND, reinterpret_cast<WPARAM>(paint->hdc), 0)) {
    paint->fErase = TRUE;
    WindowsHold hold;
    window->isEraseOwed = true;
  }
  return paint->hdc;
}

BOOL WINAPI EndPaint(HWND, const PAINTSTRUCT* paint) {
  // The context alone says what to close; the window's handle is not looked at.
  return paint && closeContext(paint->hdc);
}

BOOL WINAPI InvalidateRect(HWND handle, const RECT* rect, BOOL erase) {
  return RedrawWindow(handle, rect, nullptr, RDW_INVALIDATE | (erase ? RDW_ERASE : 0));
}

BOOL WINAPI InvalidateRgn(HWND handle, HRGN region, BOOL erase) {
  return RedrawWindow(handle, nullptr, region, RDW_INVALIDATE | (erase ? RDW_ERASE : 0));
}

BOOL WINAPI ValidateRect(HWND handle, const RECT* rect) {
  return RedrawWindow(handle, rect, nullptr, RDW_VALIDATE);
}

BOOL WINAPI UpdateWindow(HWND window) {
  // Marks nothing by itself: a window with nothing unpainted gets no message.
  return RedrawWindow(window, nullptr, nullptr, RDW_UPDATENOW);
}

BOOL WINAPI RedrawWindow(HWND handle, const RECT* rect, HRGN region, UINT how) {
  auto window = findWindow(handle);
  if (!window) return FALSE;
  std::optional<Region> given;
  // A bad region fails before anything is changed. A good one takes precedence over the rectangle.
  if (region && !(given = gdi::regionOf(region))) return FALSE;
  {
    WindowsHold hold;
    Region area = given ? *given : areaOf(*window, rect);
    if (how & RDW_INVALIDATE) invalidate(*window, area, how & RDW_ERASE ? Erase::kYes : Erase::kNo);
    if (how & RDW_INVALIDATE && how & RDW_FRAME) invalidateFrame(*window);
    // The children are invalidated whole, wherever the given area lies.
    if (how & RDW_INVALIDATE && how & RDW_ALLCHILDREN)
      for (Window* child : window->children) invalidateWhole(*child);
    if (how & RDW_VALIDATE) {
      // Comes after invalidating: with both flags the area ends up valid. Owed erasing lapses only
      // when nothing at all is left unpainted.
      window->unpainted -= area;
      if (window->unpainted.isEmpty()) window->isEraseOwed = false;
    }
  }
  // Outside the lock, because this runs handlers, and perhaps waits for other threads that need
  // the lock.
  if (how & (RDW_UPDATENOW | RDW_ERASENOW)) paintNow(window);
  return TRUE;
}
