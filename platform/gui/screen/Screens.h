#pragma once
#include <memory>

#include "platform/gui/screen/Screen.h"

namespace platform::screen {

/// What WINSCREEN says, or DISPLAY. Null when nobody shall see the windows, or the display refuses: the error output
/// says so when it was asked for.
PLATFORM_INNER std::unique_ptr<Screen> openScreen(raster::Size wanted);

}  // namespace platform::screen
