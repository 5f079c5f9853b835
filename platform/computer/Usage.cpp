#include "platform/computer/Usage.h"

#include <malloc.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace platform {

Usage Usage::now() {
  auto count = [](const char* folder) {
    return static_cast<long>(std::distance(std::filesystem::directory_iterator(folder), {}));
  };
  std::ifstream maps("/proc/self/maps");
  long mappings = std::count(std::istreambuf_iterator<char>(maps), {}, '\n');
  return {count("/proc/self/task"), count("/proc/self/fd"), mappings,
          static_cast<long>(mallinfo2().uordblks)};
}

}  // namespace platform
