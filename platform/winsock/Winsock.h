#pragma once
#include <string_view>

#include "platform/include/winbase.h"

namespace platform {

/// A function of winsock2.h by its name; null for others. They are not among the library's own exports: there "send"
/// or "bind" would take the place of the machine's in the whole process.
FARPROC findWinsockFunction(std::string_view name);

}  // namespace platform
