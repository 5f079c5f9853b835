#pragma once
#include <functional>

#include "platform/include/winuser.h"

namespace platform {

/// Gives the window the mouse and `take` all that people do, until it says that this was all; everybody else is served
/// meanwhile. False when the mouse was taken away, the window has gone or the thread shall quit.
bool takeInputFor(HWND window, const std::function<bool(const MSG&)>& take);

/// Of a message, where it came.
POINT pointOf(LPARAM parameter);

}  // namespace platform
