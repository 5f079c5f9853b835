#pragma once
#include <sys/types.h>

#include <string>

namespace platform {

constexpr mode_t kForEveryone = 0666;
constexpr mode_t kForItsCreator = 0600;

/// Makes an empty file that appears with just this mode, whatever the umask. Were the mode set afterwards, a
/// process killed in between would leave a file that other users can never write. False with errno, EEXIST
/// when the name is taken.
bool makeFile(const std::string& path, mode_t mode);

}  // namespace platform
