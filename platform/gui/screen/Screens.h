#pragma once
// The screen of this process, and how large it is. Whoever asks first opens it: programs that show nothing never meet
// the display. Any thread may ask, whatever locks it holds; but a display may be slow to open.

#include <memory>

#include "platform/gui/screen/Screen.h"

namespace platform::screen {

/// What WINSCREEN says, or DISPLAY. Null when nobody shall see the windows, or the display refuses: then the error
/// output says so.
PLATFORM_INNER Screen* ownScreen();
/// There was to be a display, and it refuses: who started this program will never see its windows.
bool isDisplayRefused();

/// There is always one: 1024 x 768 where no display says otherwise, or as large as `screen` in computer.conf.
std::vector<Monitor> monitors();
/// Its place in the list.
size_t nearestMonitor(const std::vector<Monitor>& all, raster::Point point);
/// Where windows can lie, on the monitor that is nearest to the point.
raster::Rect freeAreaAt(raster::Point point);

}  // namespace platform::screen
