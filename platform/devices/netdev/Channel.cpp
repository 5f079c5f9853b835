#include "platform/devices/netdev/Channel.h"

#include <thread>

namespace platform {

void Connection::send(const std::string& bytes, Segments& segments) {
  waiting += bytes;
  if (waiting.size() < segments.joined) return;
  segments.joined = 0;
  std::string all = std::exchange(waiting, {});
  size_t size = segments.size ? segments.size : all.size();
  for (size_t begin = 0; begin < all.size(); begin += size) {
    // Nobody can see when the host has read a segment. Without a pause it would find several at once.
    if (begin > 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    socket.send(all.substr(begin, size));
  }
}

}  // namespace platform
