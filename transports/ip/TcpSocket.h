#pragma once
#include "transports/ip/Socket.h"

namespace kiv {

/// A connection. A send returns when no more than 64 KB are still to be acknowledged by the other side: then neither a
/// printer that is far away is slow, nor is much on its way that it may never get.
class TcpSocket : public Socket {
public:
  static constexpr int kMostInFlight = 65'536;

  TcpSocket();
  /// Waits until the other side has acknowledged everything. 0, or the code why it never will.
  int waitUntilArrived();
  /// How much it has not acknowledged yet; and after the connection's end, how much never arrived. 0 once it is closed.
  size_t getInFlight() const;
  /// The end of the connection is a WinSockException, too: with code 0 when the other side has closed it.
  bool receive(Data& data) override;
};

}  // namespace kiv
