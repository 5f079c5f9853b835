#pragma once
#include <xcb/xcb.h>

#include <vector>

#include "platform/gui/screen/Screen.h"

namespace platform::screen {

/// Those that a display has now, in its own coordinates; the main one comes first. A server that knows of none has one.
std::vector<Monitor> monitorsOf(xcb_connection_t* display, xcb_window_t root);

}  // namespace platform::screen
