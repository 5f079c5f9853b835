#pragma once
#include <cstdint>

namespace platform {

/// As long as this lives, a process finds the disk full as soon as a file that it writes has that size. Another process
/// must ignore SIGXFSZ, as the spooler does.
class FullDisk {
public:
  FullDisk(uint32_t process, uint64_t size);
  ~FullDisk();
  FullDisk(const FullDisk&) = delete;

private:
  const uint32_t process_;
};

}  // namespace platform
