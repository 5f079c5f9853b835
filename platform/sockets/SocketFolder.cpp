#include "platform/sockets/SocketFolder.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdio>

namespace platform {

SocketFolder::SocketFolder(const std::string& path)
    : path(path), folder_(open(path.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC)) {}

// Addresses of sockets are short. So they lead through the opened folder, wherever the computer lies.
template <class Call>
bool SocketFolder::with(const std::string& name, Call call) const {
  sockaddr_un address{.sun_family = AF_UNIX, .sun_path = ""};
  size_t length =
      static_cast<size_t>(snprintf(address.sun_path, sizeof address.sun_path, "/proc/self/fd/%d/%s",
                                   static_cast<int>(folder_), name.c_str()));
  errno = ENAMETOOLONG;
  return length < sizeof address.sun_path && call(reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
}

// Whoever serves others has files open for each of them. Many systems give a program 1024 until it asks for more.
static void allowManyFiles() {
  rlimit files{};
  if (getrlimit(RLIMIT_NOFILE, &files) != 0 || files.rlim_cur == files.rlim_max) return;
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

// Whoever finds the name can call: until then the socket has another, which nobody looks for.
Descriptor SocketFolder::listen(const std::string& name, int type) const {
  allowManyFiles();
  static std::atomic<unsigned> count = 0;
  std::string draft = "." + std::to_string(getpid()) + "-" + std::to_string(++count), place = path + draft;
  Descriptor socket(::socket(AF_UNIX, type | SOCK_CLOEXEC, 0));
  constexpr mode_t kForEveryone = 0666;
  unlink(place.c_str());
  // A folder that a stranger has put there would not make way by itself. Administrators may move it.
  auto take = [&] { return rename(place.c_str(), (path + name).c_str()) == 0; };
  auto moveAway = [&] {
    return errno == EISDIR && rename((path + name).c_str(), (place + "~").c_str()) == 0;
  };
  bool isReady =
      with(draft, [&](sockaddr* address, socklen_t size) { return bind(socket, address, size); }) &&
      chmod(place.c_str(), kForEveryone) == 0 && ::listen(socket, SOMAXCONN) == 0 &&
      (take() || (moveAway() && take()));
  return isReady ? std::move(socket) : Descriptor();
}

Descriptor SocketFolder::connect(const std::string& name, int type, std::chrono::seconds patience) const {
  Descriptor socket(::socket(AF_UNIX, type | SOCK_CLOEXEC, 0));
  timeval limit{patience.count(), 0};
  setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &limit, sizeof limit);
  auto call = [&](sockaddr* address, socklen_t size) { return ::connect(socket, address, size); };
  return with(name, call) ? std::move(socket) : Descriptor();
}

uid_t userBehind(int socket) {
  ucred peer{.pid = 0, .uid = static_cast<uid_t>(-1), .gid = 0};
  socklen_t size = sizeof peer;
  getsockopt(socket, SOL_SOCKET, SO_PEERCRED, &peer, &size);
  return peer.uid;
}

}  // namespace platform
