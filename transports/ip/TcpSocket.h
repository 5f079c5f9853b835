#pragma once
#include "transports/ip/Socket.h"

namespace kiv {

/// A connection. A send returns when the other side has acknowledged the data: what a printer never got is
/// not counted as written, however much the system could have taken for it.
class TcpSocket : public Socket {
public:
  TcpSocket();
  /// The end of the connection is a WinSockException, too: with code 0 when the other side has closed it.
  bool receive(Data& data) override;
};

}  // namespace kiv
