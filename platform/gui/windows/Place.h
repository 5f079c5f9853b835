#pragma once
// Where windows are: moving, sizing, stacking, showing. On the window's thread.

#include "platform/gui/windows/Pictures.h"
#include "platform/gui/windows/Window.h"

namespace platform {

/// Brings it above all others of its kind; the windows that it owns stay above it.
void raise(HWND top);
/// All that SetWindowPos does.
bool place(const WindowRef& window, WINDOWPOS wanted);
/// Shows or hides it, and whatever comes with that.
bool show(const WindowRef& window, int how);

}  // namespace platform
