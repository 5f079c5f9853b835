#pragma once
#include <deque>

#include "transports/common/protocols/NpaPacket.h"

namespace kiv {

/// Cuts what a printer sends into its NPA packets. Reads do not keep to their borders, and there may be other
/// bytes in between, which are skipped; so are packets of more than 258 bytes. Used by one thread at a time.
class PacketQueue {
public:
  void addBytes(const Data& received);
  bool hasPacket() const { return !packets_.empty(); }
  /// The oldest packet; an empty one when there is none.
  NpaPacket pop();

private:
  Data input_;  // begins with what may become a packet
  std::deque<NpaPacket> packets_;
};

}  // namespace kiv
