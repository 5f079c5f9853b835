#pragma once
// A place is the way to it, name by name: "C:\", "Program Files". My Computer is the place without a name.

#include <string>

#include "platform/include/shlobj.h"

namespace platform {

/// To be freed by the shell's allocator.
LPITEMIDLIST makePlace(const std::string& path);
/// Empty for My Computer.
std::string pathOf(LPCITEMIDLIST place);

}  // namespace platform
