/*
 * Lets programs listen and call under names in a folder, with Unix sockets whose files lie there.
 * listen() puts a finished socket under its name in one step; connect() finds the name, checks
 * whose it is, calls, and then checks who answered. Addresses lead through /proc/self/fd, so the
 * length of the folder's path does not matter.
 */
#include "platform/sockets/SocketFolder.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <random>

#include "platform/base/SharedPlace.h"

namespace platform {

// O_PATH is enough, as the descriptor serves just to name the place. It is opened from path, which
// must therefore be declared before folder_.
SocketFolder::SocketFolder(const std::string& folder, const std::string& computer)
    : path(computer == root() ? runPath(folder) : computer + "/run/" + folder),
      computer_(computer),
      folder_(open(path.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC)) {}

// Sockets' own addresses are short. So they lead through an opened file, wherever the computer lies.
template <class Call>
static bool with(Call call, int file, const std::string& name = "") {
  sockaddr_un address{.sun_family = AF_UNIX, .sun_path = ""};
  // With folder 7 and the name "/.123" this gives "/proc/self/fd/7/.123". Without a name the
  // descriptor is the socket's own file.
  snprintf(address.sun_path, sizeof address.sun_path, "/proc/self/fd/%d%s", file, name.c_str());
  return call(reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
}

// Whoever serves others has files open for each of them. Many systems give a program 1024 until it asks for more.
static void allowManyFiles() {
  rlimit files{};
  if (getrlimit(RLIMIT_NOFILE, &files) != 0 || files.rlim_cur == files.rlim_max) return;
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

// Whoever finds the name can call: until then the socket has another, which nobody looks for, nor could take before.
Descriptor SocketFolder::listen(const std::string& name, int type) const {
  allowManyFiles();
  // The dot keeps the draft out of names().
  const std::string draft = "." + std::to_string(std::random_device()()), place = path + draft;
  Descriptor socket(::socket(AF_UNIX, type | SOCK_CLOEXEC, 0));
  constexpr mode_t kForEveryone = 0666;
  auto bind = [&](sockaddr* address, socklen_t size) { return ::bind(socket, address, size); };
  // The rename comes last. Earlier, a caller could find the name and be refused, because the
  // socket has not its rights yet or does not listen. The chmod is needed because the umask may
  // have taken away the right to write, without which others cannot connect.
  bool isReady = with(bind, folder_, '/' + draft) && chmod(place.c_str(), kForEveryone) == 0 &&
                 ::listen(socket, SOMAXCONN) == 0 &&
                 rename(place.c_str(), placeToMake(path + name).c_str()) == 0;
  if (isReady) return socket;
  // unlink() may change errno, but the caller is to learn why listening failed.
  const int error = errno;
  unlink(place.c_str());
  errno = error;
  return Descriptor();
}

static bool counts(const struct stat& found, const std::string& computer) {
  return S_ISSOCK(found.st_mode) && isTrusted(found.st_uid, computer);
}

std::vector<std::string> SocketFolder::names() const {
  std::vector<std::string> names;
  std::error_code error;
  std::filesystem::directory_iterator entry(path, error), end;
  for (; !error && entry != end; entry.increment(error)) {
    const std::string name = entry->path().filename();
    struct stat found;
    // Links are not followed: a link to a socket is seen as a link, which counts() refuses.
    if (!name.starts_with('.') && fstatat(folder_, name.c_str(), &found, AT_SYMLINK_NOFOLLOW) == 0 &&
        counts(found, computer_))
      names.push_back(name);
  }
  return names;
}

// Holds the file itself and not its name. So connect() calls the very file it has examined, even
// if the name has passed to another one since.
Descriptor SocketFolder::find(const std::string& name) const {
  return Descriptor(open(placeToFind(path + name, computer_).c_str(), O_PATH | O_NOFOLLOW | O_CLOEXEC));
}

static Descriptor call(const Descriptor& place, int type, std::chrono::seconds patience) {
  Descriptor socket(::socket(AF_UNIX, type | SOCK_CLOEXEC, 0));
  timeval limit{patience.count(), 0};
  // This limit also holds for connect(), which waits while the listener's queue is full. A
  // patience of 0 means no limit, and the limit stays on the socket for later sends.
  setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &limit, sizeof limit);
  auto connect = [&](sockaddr* address, socklen_t size) { return ::connect(socket, address, size); };
  return with(connect, place) ? std::move(socket) : Descriptor();
}

// The file's owner is checked before the call and the process behind the socket after it, since
// the two may differ. A stranger gives EACCES; a call that fails keeps its own errno.
Descriptor SocketFolder::connect(const std::string& name, int type, std::chrono::seconds patience) const {
  const Descriptor place = find(name);
  struct stat found;
  if (!place || fstat(place, &found) != 0) return Descriptor();
  Descriptor socket;
  if (counts(found, computer_)) {
    socket = call(place, type, patience);
    if (!socket || isTrusted(userBehind(socket), computer_)) return socket;
  }
  errno = EACCES;
  return Descriptor();
}

// Checks neither the file nor who answers, so that is left to the one who calls this.
Descriptor SocketFolder::connectToAnybody(const std::string& name, int type,
                                          std::chrono::seconds patience) const {
  return call(find(name), type, patience);
}

uid_t userBehind(int socket) {
  // The user stays -1 if the system does not answer. For a socket that has called, these are the
  // rights the listener had when it began to listen.
  ucred peer{.pid = 0, .uid = static_cast<uid_t>(-1), .gid = 0};
  socklen_t size = sizeof peer;
  getsockopt(socket, SOL_SOCKET, SO_PEERCRED, &peer, &size);
  return peer.uid;
}

}  // namespace platform
