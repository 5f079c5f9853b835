#pragma once
#include <sys/types.h>

#include "platform/base/Inner.h"

namespace platform {

/// Whether somebody has stopped the process, as SIGSTOP and debuggers do: until he lets it go on, there is no point in
/// asking it anything.
PLATFORM_INNER bool isStopped(pid_t process);

}  // namespace platform
