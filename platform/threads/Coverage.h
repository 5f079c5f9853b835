#pragma once

extern "C" void __gcov_exit() __attribute__((weak));

namespace platform {

/// Each object of a process, program or library, counts by itself in a build that measures coverage, and has
/// to write its own counts when no static destructor will.
inline void writeCoverage() {
  if (__gcov_exit) __gcov_exit();
}

}  // namespace platform
