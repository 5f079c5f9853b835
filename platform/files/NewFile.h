#pragma once
#include <sys/types.h>

#include <functional>
#include <string>
#include <string_view>

#include "platform/base/Inner.h"
#include "platform/include/windef.h"

namespace platform {

constexpr mode_t kForEveryone = 0666;
constexpr mode_t kForAdministrators = 0644;  // others read
constexpr mode_t kForItsCreator = 0600;

/// Makes a file that appears complete and with just this mode, whatever the umask. Were the mode set
/// afterwards, a process killed in between would leave a file that other users can never write. `fill` writes
/// it under the name that it gets; without that it is empty. False with errno, EEXIST when the name is taken.
PLATFORM_INNER bool makeFile(const std::string& path, mode_t mode,
                             const std::function<void(const std::string& draft)>& fill = nullptr);

/// Gives a file, there or not, new content in one step: nobody ever reads half of it, and a failure leaves the old.
/// Answers a code.
PLATFORM_INNER DWORD replaceFile(const std::string& path, mode_t mode, std::string_view content);

}  // namespace platform
