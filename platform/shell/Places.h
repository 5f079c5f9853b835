#pragma once
// A place is the way to it, name by name: "C:\", "Program Files". My Computer is the place without a name. What lies on
// no drive begins with a folder that only the shell has: "::{...}", "Office Printer".

#include <string>
#include <vector>

#include "platform/include/shlobj.h"

namespace platform {

/// To be freed by the shell's allocator.
LPITEMIDLIST makePlace(const std::string& path);
LPITEMIDLIST makeWay(const std::vector<std::string>& names);
inline bool isInShellOnly(const std::string& path) {
  return path.starts_with("::");
}
/// Empty for My Computer.
std::string pathOf(LPCITEMIDLIST place);

}  // namespace platform
