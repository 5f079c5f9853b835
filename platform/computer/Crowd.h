#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace platform {

/// From now on that process can have so many files open. Most computers allow 1024.
void allowFewFiles(uint32_t process, uint32_t count = 1024);

/// The rest of a test program's life: it calls the program that listens under a name in run/ 400 times, says a word
/// each time if there is one, and never hangs up. "there" on its output tells that all are.
[[noreturn]] void crowdAround(const std::string& name, std::string_view word = {});

}  // namespace platform
