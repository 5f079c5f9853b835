#pragma once
#include <sys/socket.h>

#include <cstring>
#include <string>

#include "platform/sockets/SocketFolder.h"

namespace platform {

constexpr char kToyName[] = "{70F00001-0001-0002-0304-05060708090A}";

inline SocketFolder classSockets() {
  return SocketFolder("com/");
}

/// A line to whoever offers the toy, or another class, for a client that says what it likes. See Line.h and Link.h.
class ToyLine {
public:
  explicit ToyLine(const std::string& className = kToyName)
      : signals_(classSockets().connect(className, SOCK_SEQPACKET, std::chrono::seconds(10))) {
    renew();
  }

  /// Another line to the same server, which remembers what it has given.
  void renew() {
    int ends[2] = {-1, -1};
    socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends);
    line_ = Descriptor(ends[0]);
    Descriptor other(ends[1]);
    uint32_t newLine[2]{};
    iovec bytes{newLine, sizeof newLine};
    alignas(cmsghdr) char control[CMSG_SPACE(sizeof(int))]{};
    msghdr message{nullptr, 0, &bytes, 1, control, sizeof control, 0};
    *CMSG_FIRSTHDR(&message) = {CMSG_LEN(sizeof(int)), SOL_SOCKET, SCM_RIGHTS};
    std::memcpy(CMSG_DATA(CMSG_FIRSTHDR(&message)), &ends[1], sizeof(int));
    isOpen_ = sendmsg(signals_, &message, MSG_NOSIGNAL) == sizeof newLine;
  }

  bool isOpen() const { return isOpen_; }
  void signal(const std::string& bytes) { ::send(signals_, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
  void send(const std::string& bytes) { ::send(line_, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
  /// Nothing follows.
  void finish() { shutdown(line_, SHUT_WR); }

  /// What has come of the next answer, at most so long after; false when the line has ended.
  bool receive(std::chrono::microseconds patience = std::chrono::seconds(10)) {
    timeval limit{patience.count() / 1000000, patience.count() % 1000000};
    setsockopt(line_, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
    char answer[65536];
    return recv(line_, answer, sizeof answer, 0) > 0;
  }

private:
  Descriptor signals_, line_;
  bool isOpen_;
};

}  // namespace platform
