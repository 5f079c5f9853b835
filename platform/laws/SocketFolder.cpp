/*
 * Binds and connects Unix sockets by their names in one folder, which the constructor opens once.
 * Both listen and connect take their path from address, which leads through the open descriptor,
 * so the folder's own length does not count against sun_path. A listener is bound, opened to
 * everyone and set listening under a draft name, and only then renamed.
 */
#include "platform/laws/SocketFolder.h"

#include <fcntl.h>
#include <sys/socket.h>
#include <sys/stat.h>

#include <atomic>
#include <cerrno>
#include <cstdio>
#include <system_error>

namespace platform {

SocketFolder::SocketFolder(const std::string& path)
    : path(path), folder_(open(path.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC)) {}

// Paths of sockets are short. So they lead through the opened folder, wherever the computer lies.
sockaddr_un SocketFolder::address(const std::string& name) const {
  sockaddr_un address{.sun_family = AF_UNIX, .sun_path = ""};
  snprintf(address.sun_path, sizeof address.sun_path, "/proc/self/fd/%d/%s", int{folder_}, name.c_str());
  return address;
}

// Whoever finds the name can connect: until then the socket has another, which nobody looks at.
Descriptor SocketFolder::listen(const std::string& name, int type) const {
  static std::atomic<unsigned> count = 0;
  // Process id and counter keep drafts apart: process 41 makes ".41-1", then ".41-2".
  std::string draft = "." + std::to_string(getpid()) + "-" + std::to_string(++count);
  sockaddr_un before = address(draft), after = address(name);
  Descriptor socket(::socket(AF_UNIX, type | SOCK_CLOEXEC, 0));
  constexpr mode_t kForEveryone = 0666;
  // A leftover draft from an ended process with the same id would make bind fail.
  unlink(before.sun_path);
  if (bind(socket, reinterpret_cast<sockaddr*>(&before), sizeof before) != 0 ||
      chmod(before.sun_path, kForEveryone) != 0 || ::listen(socket, SOMAXCONN) != 0 ||
      rename(before.sun_path, after.sun_path) != 0) {
    // Saved first, since unlink may overwrite errno.
    int error = errno;
    unlink(before.sun_path);
    throw std::system_error(error, std::generic_category(), "a socket in " + path);
  }
  return socket;
}

Descriptor SocketFolder::connect(const std::string& name, int type, std::chrono::seconds patience) const {
  sockaddr_un to = address(name);
  Descriptor socket(::socket(AF_UNIX, type | SOCK_CLOEXEC, 0));
  timeval limit{patience.count(), 0};
  // On Linux this also limits a connect that waits for room in the listener's queue.
  setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &limit, sizeof limit);
  if (::connect(socket, reinterpret_cast<sockaddr*>(&to), sizeof to) == 0) return socket;
  return Descriptor();
}

}  // namespace platform
