/*
 * Gathers reads in input_ and moves each whole packet from its front to packets_, from where pop
 * hands them out in order.
 */
#include "transports/common/protocols/PacketQueue.h"

namespace kiv {
namespace {

// The length does not count A5 and its own two bytes: 255 + 3 = 258.
constexpr size_t kLongestPacket = 0xFF + 3;

}  // namespace

void PacketQueue::addBytes(const Data& received) {
  input_.append(received);
  // A packet's length is known from its first three bytes.
  while (input_.size() >= 3) {
    ByteReader bytes(input_);
    const size_t size = npaPacketSize(bytes);
    if (bytes.byte(0) != 0xA5) {
      input_.consume(1, false);
    } else if (size == 0 || size > kLongestPacket) {
      input_.consume(2, false);
    } else if (size <= bytes.size()) {
      packets_.emplace_back(input_.data(), size);
      input_.consume(size, false);
    } else {
      // The packet is incomplete; its beginning stays for the next read.
      break;
    }
  }
  input_.consume(0, true);
}

NpaPacket PacketQueue::pop() {
  if (packets_.empty()) return NpaPacket();
  NpaPacket packet = std::move(packets_.front());
  packets_.pop_front();
  return packet;
}

}  // namespace kiv
