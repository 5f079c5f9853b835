#pragma once
#include <winuser.h>

namespace kiv {

/// The pointer over links: that of the system's help program. One for all, as long as this module is loaded; null
/// without the program.
HCURSOR handCursor();

}  // namespace kiv
