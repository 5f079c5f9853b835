#pragma once
#include <string>

namespace platform {

/// What computer.conf says, or the machine's own; in the code page, and as long as it is.
std::string computerName();

}  // namespace platform
