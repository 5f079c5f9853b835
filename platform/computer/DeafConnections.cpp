#include "platform/computer/DeafConnections.h"

#include <linux/filter.h>
#include <sys/socket.h>
#include <sys/syscall.h>

#include <cerrno>
#include <filesystem>
#include <string>
#include <system_error>

namespace platform {

static bool isConnection(int file) {
  int domain = 0, type = 0;
  socklen_t size = sizeof domain;
  return getsockopt(file, SOL_SOCKET, SO_DOMAIN, &domain, &size) == 0 && domain == AF_INET &&
         getsockopt(file, SOL_SOCKET, SO_TYPE, &type, &size) == 0 && type == SOCK_STREAM;
}

DeafConnections::DeafConnections(uint32_t process) {
  sock_filter takeNothing = BPF_STMT(BPF_RET | BPF_K, 0);
  const sock_fprog filter{1, &takeNothing};
  const Descriptor handle(static_cast<int>(syscall(SYS_pidfd_open, process, 0)));
  for (const auto& entry : std::filesystem::directory_iterator("/proc/" + std::to_string(process) + "/fd")) {
    const int number = std::stoi(entry.path().filename());
    Descriptor file(static_cast<int>(syscall(SYS_pidfd_getfd, int{handle}, number, 0)));
    if (!isConnection(file)) continue;
    if (setsockopt(file, SOL_SOCKET, SO_ATTACH_FILTER, &filter, sizeof filter) != 0)
      throw std::system_error(errno, std::generic_category(), "SO_ATTACH_FILTER");
    connections_.push_back(std::move(file));
  }
}

DeafConnections::~DeafConnections() {
  for (int unused = 0; int connection : connections_)
    setsockopt(connection, SOL_SOCKET, SO_DETACH_FILTER, &unused, sizeof unused);
}

}  // namespace platform
