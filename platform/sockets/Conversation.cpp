#include "platform/sockets/Conversation.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/uio.h>
#include <sys/un.h>

#include <algorithm>
#include <cerrno>
#include <climits>
#include <cstdio>
#include <cstring>
#include <vector>

#include "platform/laws/Root.h"

namespace platform {
namespace {

/// Addresses of sockets are short. So they lead through the opened folder, wherever the computer lies.
class Place {
public:
  explicit Place(const std::string& name)
      : path_(runPath(name)),
        folder_(open(path_.substr(0, path_.rfind('/')).c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC)) {}

  /// False for a name that is too long even so.
  template <class Call>
  bool with(const std::string& prefix, Call call) const {
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = ""};
    std::string name = prefix + path_.substr(path_.rfind('/') + 1);
    int length = snprintf(address.sun_path, sizeof address.sun_path, "/proc/self/fd/%d/%s",
                          static_cast<int>(folder_), name.c_str());
    return folder_ && length < static_cast<int>(sizeof address.sun_path) &&
           call(reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
  }
  std::string path(const std::string& prefix) const {
    size_t name = path_.rfind('/') + 1;
    return path_.substr(0, name) + prefix + path_.substr(name);
  }

private:
  const std::string path_;
  const Descriptor folder_;
};

Descriptor newSocket() {
  return Descriptor(socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0));
}

int millisecondsOf(std::chrono::nanoseconds time) {
  auto whole = std::chrono::ceil<std::chrono::milliseconds>(time).count();
  return time == std::chrono::nanoseconds::max() ? -1 : static_cast<int>(std::min<long>(whole, INT_MAX));
}

}  // namespace

Conversation Conversation::with(const std::string& name) {
  Descriptor socket = newSocket();
  auto call = [&](sockaddr* address, socklen_t size) { return connect(socket, address, size); };
  return Conversation(Place(name).with("", call) ? std::move(socket) : Descriptor());
}

bool Conversation::send(std::string_view frame) {
  auto size = static_cast<uint32_t>(frame.size());
  iovec parts[] = {{&size, sizeof size}, {const_cast<char*>(frame.data()), frame.size()}};
  msghdr message{};
  message.msg_iov = parts;
  message.msg_iovlen = std::size(parts);
  while (message.msg_iovlen) {
    ssize_t sent = sendmsg(socket_, &message, MSG_NOSIGNAL);
    if (sent < 0 && errno == EINTR) continue;
    if (sent < 0) return false;
    for (auto rest = static_cast<size_t>(sent); message.msg_iovlen;) {
      iovec& part = *message.msg_iov;
      size_t taken = std::min(rest, part.iov_len);
      part.iov_base = static_cast<char*>(part.iov_base) + taken;
      part.iov_len -= taken;
      rest -= taken;
      if (part.iov_len) break;
      ++message.msg_iov;
      --message.msg_iovlen;
    }
  }
  return true;
}

bool Conversation::fill(char* buffer, size_t size, const Deadline& deadline) {
  while (size > 0) {
    ssize_t count = recv(socket_, buffer, size, MSG_DONTWAIT);
    if (count > 0) {
      buffer += count;
      size -= static_cast<size_t>(count);
    } else if (count == 0 || (errno != EAGAIN && errno != EINTR)) {
      return false;
    } else if (waitForInput({socket_}, deadline) != 0) {
      return false;
    }
  }
  return true;
}

std::optional<std::string> Conversation::receive(const Deadline& deadline, size_t longest) {
  uint32_t size;
  if (!fill(reinterpret_cast<char*>(&size), sizeof size, deadline) || size > longest) return std::nullopt;
  // Grows with what has come: a size alone costs this side no memory.
  constexpr size_t kStep = 1 << 18;
  std::string frame;
  while (frame.size() < size) {
    size_t had = frame.size();
    frame.resize(std::min<size_t>(size, had + kStep));
    if (!fill(frame.data() + had, frame.size() - had, deadline)) return std::nullopt;
  }
  return frame;
}

void Conversation::hangUp() {
  shutdown(socket_, SHUT_RDWR);
}

uid_t Conversation::user() const {
  ucred peer{};
  socklen_t size = sizeof peer;
  return getsockopt(socket_, SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 ? peer.uid : static_cast<uid_t>(-1);
}

bool Conversation::isTrusted() const {
  return user() == geteuid() || isAdministrator(user());
}

Descriptor listenAs(const std::string& name) {
  Place place(name);
  Descriptor socket = newSocket();
  // Whoever finds the name can call: until then the socket has another, which nobody looks for.
  std::string draft = "." + std::to_string(getpid()) + ".";
  constexpr mode_t kForEveryone = 0666;
  unlink(place.path(draft).c_str());
  bool isReady =
      place.with(draft, [&](sockaddr* address, socklen_t size) { return bind(socket, address, size); }) &&
      chmod(place.path(draft).c_str(), kForEveryone) == 0 && listen(socket, SOMAXCONN) == 0 &&
      rename(place.path(draft).c_str(), place.path("").c_str()) == 0;
  return isReady ? std::move(socket) : Descriptor();
}

Conversation acceptFrom(int listener) {
  int socket;
  do socket = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
  while (socket < 0 && errno == EINTR);
  return Conversation(Descriptor(socket));
}

size_t waitForInput(std::initializer_list<int> files, const Deadline& deadline) {
  std::vector<pollfd> waits;
  for (int file : files) waits.push_back({file, POLLIN, 0});
  do {
    if (poll(waits.data(), waits.size(), millisecondsOf(deadline.nextLook())) <= 0) continue;
    for (size_t i = 0; i < waits.size(); ++i)
      if (waits[i].revents) return i;
  } while (!deadline.passed());
  return waits.size();
}

}  // namespace platform
