#include "transports/ip/TcpSocket.h"

#include "transports/ip/IpLibrary.h"
#include "transports/ip/WinSockException.h"

namespace kiv {

TcpSocket::TcpSocket() : Socket(SOCK_STREAM, IPPROTO_TCP) {
  setOption(SO_SNDBUF, 0);
}

bool TcpSocket::receive(Data& data) {
  bool received = receiveWith(data, [this](char* buffer, int size) {
    return IpLibrary::getInstance().recv(getHandle(), buffer, size, 0);
  });
  if (!received || data.size() > 0) return received;
  if (isClosed()) return false;
  throw WinSockException("Socket", 0);
}

}  // namespace kiv
