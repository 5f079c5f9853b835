#pragma once
#include <string>
#include <vector>

namespace platform {

/// What a stranger can lay under a name that others need: a socket that nobody serves, a link to it, and so on.
inline constexpr const char* kObstacles[] = {"socket", "link", "pipe", "file", "folder"};

/// The rest of a test program's life: it puts such a thing under each of the names in run/, as far as they are free.
/// "there" on its output tells that all are taken.
[[noreturn]] void squat(const std::string& obstacle, const std::vector<std::string>& names);

/// The same for who may only read a file of the computer: he locks so many bytes of it for that, or all, as soon as he
/// can. "waits" tells that he has opened it, and "there" that he has them.
[[noreturn]] void keepReading(const std::string& file, int count = 0);

}  // namespace platform
