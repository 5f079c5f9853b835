/*
 * Carries frames, a size and then its bytes, over stream sockets that are found by name.
 * listenAs() and acceptFrom() serve the side that answers, Conversation::with() the side that
 * calls; after that both use send() and receive(). Waiting with a deadline comes down to
 * waitForFirst(), which polls until something is ready or the time is over.
 */
#include "platform/sockets/Conversation.h"

#include <poll.h>
#include <sys/socket.h>
#include <sys/uio.h>

#include <algorithm>
#include <cerrno>
#include <climits>
#include <cstring>
#include <thread>
#include <vector>

#include "platform/base/Root.h"
#include "platform/sockets/SocketFolder.h"

namespace platform {
namespace {

/// A name like "services/manager" in its folder.
struct Place {
  // "services/manager" gives the folder "services/" and the name "manager". Without a slash
  // rfind() gives npos, which wraps to 0 when 1 is added: the folder is empty and the name whole.
  explicit Place(const std::string& name)
      : folder(name.substr(0, name.rfind('/') + 1)), name(name.substr(name.rfind('/') + 1)) {}
  SocketFolder folder;
  std::string name;
};

// Rounds up, so that a rest below one millisecond still sleeps and does not become a busy loop of
// zero waits. The largest time becomes -1, which poll() takes as endless.
int millisecondsOf(std::chrono::nanoseconds time) {
  auto whole = std::chrono::ceil<std::chrono::milliseconds>(time).count();
  return time == std::chrono::nanoseconds::max() ? -1 : static_cast<int>(std::min<long>(whole, INT_MAX));
}

// Polls at least once, even after the deadline, so what is ready already is still found. An
// interrupted poll just leads to another look at the deadline. Of several that are ready the first
// in the list wins, and a failed or closed one counts as ready, too.
size_t waitForFirst(std::vector<pollfd> waits, const Deadline& deadline) {
  do {
    const int time = deadline.passed() ? 0 : millisecondsOf(deadline.nextLook());
    if (poll(waits.data(), waits.size(), time) <= 0) continue;
    for (size_t i = 0; i < waits.size(); ++i)
      if (waits[i].revents) return i;
  } while (!deadline.passed());
  return waits.size();
}

}  // namespace

Conversation Conversation::with(const std::string& name) {
  Place place(name);
  return Conversation(place.folder.connect(place.name, SOCK_STREAM));
}

bool Conversation::send(std::string_view frame) {
  auto size = static_cast<uint32_t>(frame.size());
  iovec parts[] = {{&size, sizeof size}, {const_cast<char*>(frame.data()), frame.size()}};
  msghdr message{};
  message.msg_iov = parts;
  message.msg_iovlen = std::size(parts);
  while (message.msg_iovlen) {
    // Without MSG_NOSIGNAL, writing to a side that has gone would end this process by SIGPIPE.
    ssize_t sent = sendmsg(socket_, &message, MSG_NOSIGNAL);
    if (sent < 0 && errno == EINTR) continue;
    if (sent < 0) return false;
    // The system may take only a part. With 4 bytes of size and 10 of text, 6 sent use up the
    // first piece and 2 bytes of the second, so the next round starts at the third byte. Empty
    // pieces are stepped over, which also ends the loop for an empty frame.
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

// Reads without blocking and sleeps in waitForInput() instead, because that one knows the
// deadline. A count of 0 means that the other side has closed. After a failure the bytes already
// taken are gone from the socket, so the next read would not begin at a frame.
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
  // A frame of 600000 bytes grows to 262144, 524288 and then 600000, each step filled before the
  // next.
  while (frame.size() < size) {
    size_t had = frame.size();
    frame.resize(std::min<size_t>(size, had + kStep));
    if (!fill(frame.data() + had, frame.size() - had, deadline)) return std::nullopt;
  }
  return frame;
}

void Conversation::hangUp() {
  // The descriptor stays open: a thread that waits on it wakes up, and its number cannot pass to
  // another file meanwhile.
  shutdown(socket_, SHUT_RDWR);
}

bool Conversation::isTrusted() const {
  return platform::isTrusted(user());
}

Descriptor listenAs(const std::string& name) {
  Place place(name);
  return place.folder.listen(place.name, SOCK_STREAM);
}

Conversation acceptFrom(int listener) {
  int socket;
  do socket = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
  while (socket < 0 && errno == EINTR);
  // The caller that was not accepted still stands in the queue and keeps the listener ready, so a
  // loop around this would spin without the pause.
  if (socket < 0 && (errno == EMFILE || errno == ENFILE || errno == ENOMEM))
    std::this_thread::sleep_for(std::chrono::milliseconds(10));  // until somebody closes something
  return Conversation(Descriptor(socket));
}

size_t waitForInput(const std::vector<int>& files, const Deadline& deadline) {
  std::vector<pollfd> waits;
  for (int file : files) waits.push_back({file, POLLIN, 0});
  return waitForFirst(std::move(waits), deadline);
}

bool waitForRoom(int socket, const Deadline& deadline) {
  return waitForFirst({{socket, POLLOUT, 0}}, deadline) == 0;
}

}  // namespace platform
