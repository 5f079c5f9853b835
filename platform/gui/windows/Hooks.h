#pragma once
#include "platform/include/winuser.h"

namespace platform {

/// Shows a new window, which has had no message yet, to the thread's hook. False: the window shall not be.
bool hookCreation(HWND window, CREATESTRUCTA& description, HWND insertAfter);

}  // namespace platform
