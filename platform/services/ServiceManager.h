#pragma once
#include <string>

#include "platform/base/Descriptor.h"
#include "platform/base/Inner.h"
#include "platform/include/windef.h"

namespace platform {

/// Where callers say a name and get a code. None, and errno, when that cannot be; EADDRINUSE while another program
/// serves there.
PLATFORM_INNER Descriptor openServiceManager();

/// Starts what they name, for all users and with this process's rights, as long as the process lives. Each start is
/// told, with its code, if somebody wants to hear of it.
using NoteStart = void(const std::string& service, DWORD code);
[[noreturn]] PLATFORM_INNER void manageServices(const Descriptor& calls, NoteStart* note = nullptr);

}  // namespace platform
