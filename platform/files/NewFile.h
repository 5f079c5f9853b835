#pragma once
#include <sys/types.h>

#include <functional>
#include <string>

namespace platform {

constexpr mode_t kForEveryone = 0666;
constexpr mode_t kForItsCreator = 0600;

/// Makes a file that appears complete and with just this mode, whatever the umask. Were the mode set
/// afterwards, a process killed in between would leave a file that other users can never write. `fill` writes
/// it under the name that it gets; without that it is empty. False with errno, EEXIST when the name is taken.
bool makeFile(const std::string& path, mode_t mode,
              const std::function<void(const std::string& draft)>& fill = nullptr);

}  // namespace platform
