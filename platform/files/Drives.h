#pragma once
#include <string>

namespace platform {

/// Whether a place, as linuxPath() gives it, is on a disc drive (a line "disc=d" in computer.conf) without a disc.
bool isWithoutDisc(const std::string& place);

}  // namespace platform
