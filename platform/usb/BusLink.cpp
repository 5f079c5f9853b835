/*
 * Turns a socket's stream of bytes into whole frames and back. What the socket does not take at
 * once stays in outgoing_ until ready() sends it on; what comes gathers in incoming_ until
 * handOver() can pass complete frames to received(). ready() takes the owner's lock itself, so
 * received() and lost() run with it held.
 */
#include "platform/usb/BusLink.h"

#include <sys/socket.h>

#include <cerrno>
#include <cstring>

namespace platform {

void BusLink::send(BusFrame frame, std::string_view bytes) {
  frame.size = static_cast<uint32_t>(bytes.size());
  outgoing_.append(reinterpret_cast<const char*>(&frame), sizeof frame).append(bytes);
  sendRest();
}

void BusLink::hangUp() {
  isOver_ = true;
  shutdown(socket_, SHUT_RDWR);
}

void BusLink::sendRest() {
  while (sent_ < outgoing_.size()) {
    ssize_t count =
        ::send(socket_, outgoing_.data() + sent_, outgoing_.size() - sent_, MSG_DONTWAIT | MSG_NOSIGNAL);
    if (count >= 0)
      sent_ += static_cast<size_t>(count);
    else if (errno != EINTR)
      return;
  }
  outgoing_.clear();
  sent_ = 0;
}

void BusLink::ready() {
  std::scoped_lock lock(lock_);
  if (isOver_) return;
  sendRest();
  // Reads until EAGAIN, as the edge-triggered epoll does not repeat itself for bytes left behind.
  for (char part[32768];;) {
    ssize_t count = recv(socket_, part, sizeof part, MSG_DONTWAIT);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0 && errno == EAGAIN) return;
    incoming_.append(part, count > 0 ? static_cast<size_t>(count) : 0);
    if (count > 0 && handOver()) continue;
    hangUp();
    return lost();
  }
}

// The frames that are complete. False for one that nobody could have asked for.
bool BusLink::handOver() {
  std::string_view rest = incoming_;
  for (BusFrame frame; rest.size() >= sizeof frame;) {
    std::memcpy(&frame, rest.data(), sizeof frame);
    if (frame.size > longestExpected()) return false;
    // Of 20 bytes, 16 are the header: with a size of 10, 6 are still to come.
    if (rest.size() - sizeof frame < frame.size) break;
    received(frame, rest.substr(sizeof frame, frame.size));
    rest.remove_prefix(sizeof frame + frame.size);
  }
  incoming_.erase(0, incoming_.size() - rest.size());
  return true;
}

}  // namespace platform
