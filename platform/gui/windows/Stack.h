#pragma once
#include "platform/gui/windows/Window.h"

namespace platform {

/// Puts the window behind another one, or on HWND_TOP and its sisters. Owned windows always stay above their owner, so
/// they all move together; HWND_TOPMOST lifts them above all that are not. A window that comes up takes its owner with
/// it. Tips must not: they would pull a window over the one that has the keys. False when nothing changes.
bool stack(Window& window, HWND behind, bool withOwner = true) NEEDS_LOCK(windowsLock);

}  // namespace platform
