#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace platform {

/// From now on that process can have as many files open as on most computers: 1024.
void allowFewFiles(uint32_t process);

/// The rest of a test program's life: it calls the program that listens under a name in run/ 400 times, says a word each time if
/// there is one, and never hangs up. "there" on its output tells that all are.
[[noreturn]] void crowdAround(const std::string& name, std::string_view word = {});

}  // namespace platform
