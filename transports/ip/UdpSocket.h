#pragma once
#include "transports/ip/Socket.h"

namespace kiv {

/// Sends and receives whole datagrams. One that is longer than 4096 bytes is lost, and raises a
/// WinSockException with code 10040.
class UdpSocket : public Socket {
public:
  UdpSocket() : Socket(SOCK_DGRAM, IPPROTO_UDP) {}
  bool receive(Data& data) override;
  /// Tells the sender, too.
  bool receiveFrom(Data& data, SocketAddress& sender);
  /// Whether there is something to receive, within so many milliseconds.
  bool hasArrived(DWORD milliseconds) const;
};

}  // namespace kiv
