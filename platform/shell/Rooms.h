#pragma once
// Folders that only the shell has.

#include <string>
#include <vector>

#include "platform/gui/look/FileSigns.h"

namespace platform {

struct Room {
  int folder;  // CSIDL_
  const char* name;
  const char* title;
  look::FileSign sign;  // of all that is in it, too
  std::vector<std::string> (*items)();
};

const Room* findRoom(int folder);
/// In which the path lies, or which it is; null for drives.
const Room* findRoom(const std::string& path);

constexpr int kSignSize = 16;
/// An icon of its own, in any size.
HICON makeSign(look::FileSign sign, int size);

}  // namespace platform
