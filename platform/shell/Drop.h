#pragma once
#include <string>
#include <vector>

#include "platform/base/Inner.h"
#include "platform/include/shellapi.h"

namespace platform {

/// Somebody lets go of files above the window. False when it takes none. The point lies in its client area.
PLATFORM_INNER bool dropFiles(HWND window, POINT point, std::vector<std::string> paths);

}  // namespace platform
