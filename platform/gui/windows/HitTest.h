#pragma once
#include "platform/gui/raster/Shapes.h"
#include "platform/gui/windows/Window.h"

namespace platform {

struct Target {
  HWND window = nullptr;
  int part = HTNOWHERE;  // HTCLIENT, HTCAPTION ...
};

/// Whom the mouse reaches there: the window that has captured it; else the one under the pointer, not through holes of
/// shaped windows, but through those that answer HTTRANSPARENT, and past disabled controls to their parent. A window of
/// another thread is not asked about its parts.
Target targetOf(raster::Point screenPoint);
/// The same without regard to the capture.
Target windowAt(raster::Point screenPoint);
/// The top-level window there, for any thread: no procedure is called.
HWND topLevelAt(raster::Point screenPoint);

/// Tells the window that has asked for it once the pointer has left it.
void checkWatcher();

}  // namespace platform
