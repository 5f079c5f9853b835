#include "platform/computer/FullDisk.h"

#include <sys/resource.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <system_error>

namespace platform {

static bool limit(uint32_t process, rlim_t size) {
  const rlimit limit{size, RLIM_INFINITY};
  return prlimit(static_cast<pid_t>(process), RLIMIT_FSIZE, &limit, nullptr) == 0;
}

FullDisk::FullDisk(uint32_t process, uint64_t size) : process_(process) {
  if (process == static_cast<uint32_t>(getpid())) std::signal(SIGXFSZ, SIG_IGN);
  if (!limit(process, size)) throw std::system_error(errno, std::generic_category(), "prlimit");
}

FullDisk::~FullDisk() {
  limit(process_, RLIM_INFINITY);
}

}  // namespace platform
