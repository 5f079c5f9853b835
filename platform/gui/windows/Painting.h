#pragma once
// Who paints when. A parent paints before its children, those at the bottom first, for all of them paint over each
// other in the same picture.

#include "platform/gui/windows/MessageQueue.h"
#include "platform/gui/windows/Window.h"

namespace platform {

/// kAllBelow reaches also the children of windows with WS_CLIPCHILDREN: what erases above them spares nobody.
enum class Erase { kNo, kYes, kAllBelow };

/// The area, from the client area's corner, must be painted again. Erasing wipes the children too, so they paint again
/// as well, at any depth; not those of a window with WS_CLIPCHILDREN. From any thread.
void invalidate(Window& window, const raster::Region& area, Erase erase) NEEDS_LOCK(windowsLock);
/// All of it, its frame and its children.
void invalidateWhole(Window& window) NEEDS_LOCK(windowsLock);
void invalidateFrame(Window& window) NEEDS_LOCK(windowsLock);
/// A part of its parent that it covers, or has covered until now.
void invalidateBelow(const Window& child, const raster::Rect& area) NEEDS_LOCK(windowsLock);

/// The next window of the calling thread that has to paint. Frames are painted at once on the way.
HWND nextUnpainted(const Wanted& wanted);
/// Sends WM_PAINT to the window and all that lies in it, where unpainted.
void paintNow(const WindowRef& window);

}  // namespace platform
