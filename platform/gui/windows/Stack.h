#pragma once
#include "platform/gui/windows/Window.h"

namespace platform {

/// Puts the window behind another one, or on HWND_TOP and its sisters. Owned windows always stay above their owner, so
/// they all move together; HWND_TOPMOST lifts them above all that are not. False when nothing changes.
bool stack(Window& window, HWND behind) NEEDS_LOCK(windowsLock);

}  // namespace platform
