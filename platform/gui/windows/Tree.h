#pragma once
// How the windows of this process lie in and above each other. All with the windows' lock held.

#include <map>

#include "platform/gui/windows/Window.h"

namespace platform {

/// All of them.
struct AllWindows {
  std::map<HWND, WindowRef> byHandle GUARDED_BY(windowsLock);
  std::vector<Window*> topLevels GUARDED_BY(windowsLock);  // the topmost first
  uint16_t last GUARDED_BY(windowsLock) = 0;

  HWND newHandle(DWORD process) NEEDS_LOCK(windowsLock);
  /// Null when it is gone.
  Window* find(HWND handle) NEEDS_LOCK(windowsLock);
};
AllWindows& windows();

/// Its brothers and itself, the topmost first.
std::vector<Window*>& siblingsOf(const Window& window) NEEDS_LOCK(windowsLock);
Window& topLevelOf(Window& window) NEEDS_LOCK(windowsLock);
/// Whether it is that window, or lies in it at any depth.
bool isWithin(const Window& inner, const Window& outer) NEEDS_LOCK(windowsLock);
/// Visible, and so is all that it lies in.
bool isSeen(const Window& window) NEEDS_LOCK(windowsLock);
/// Neither it nor anything that it lies in is disabled.
bool isEnabled(const Window& window) NEEDS_LOCK(windowsLock);
/// It and all below it, parents before their children, those at the bottom first: the order in which they paint.
void collect(Window& window, std::vector<Window*>& found) NEEDS_LOCK(windowsLock);

/// Its client area from its own corner.
raster::Rect clientArea(const Window& window) NEEDS_LOCK(windowsLock);
/// Where its corner lies in the picture of its top-level window.
raster::Point cornerInPicture(const Window& window) NEEDS_LOCK(windowsLock);
raster::Point cornerOnScreen(const Window& window) NEEDS_LOCK(windowsLock);
/// Where people see a top-level window.
inline raster::Rect seenArea(const Window& window) NEEDS_LOCK(windowsLock) {
  return window.area + window.top.carried;
}
/// Of its client area.
raster::Point clientOnScreen(const Window& window) NEEDS_LOCK(windowsLock);

/// Takes it out of the tree, and all that lies in it.
void unlink(Window& window) NEEDS_LOCK(windowsLock);

inline raster::Rect toRect(const RECT& rect) {
  return {rect.left, rect.top, rect.right, rect.bottom};
}
inline RECT fromRect(const raster::Rect& rect) {
  return {rect.left, rect.top, rect.right, rect.bottom};
}

}  // namespace platform
