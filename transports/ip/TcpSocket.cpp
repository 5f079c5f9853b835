/*
 * Limits what a connection has under way by the size of its send buffer, and tells the end of a
 * connection apart from data.
 */
#include "transports/ip/TcpSocket.h"

#include <mstcpip.h>

#include "transports/ip/IpLibrary.h"
#include "transports/ip/WinSockException.h"

namespace kiv {

TcpSocket::TcpSocket() : Socket(SOCK_STREAM, IPPROTO_TCP) {
  setOption(SO_SNDBUF, kMostInFlight);
}

int TcpSocket::waitUntilArrived() {
  return guard([this] {
    // An empty send without a send buffer does the waiting; its status is the answer. Later sends
    // need the usual limit back.
    setOption(SO_SNDBUF, 0);
    Data nothing;
    send(nothing);
    setOption(SO_SNDBUF, kMostInFlight);
    return nothing.getStatus();
  });
}

size_t TcpSocket::getInFlight() const {
  TCP_INFO_v0 info{};
  DWORD form = 0, size = 0;
  const int answer = IpLibrary::getInstance().WSAIoctl(getHandle(), SIO_TCP_INFO, &form, sizeof form, &info,
                                                       sizeof info, &size, nullptr, nullptr);
  // A failed query, as on a closed socket, counts as nothing in flight.
  return answer == 0 ? info.BytesInFlight : 0;
}

bool TcpSocket::receive(Data& data) {
  bool received = receiveWith(data, [this](char* buffer, int size) {
    return IpLibrary::getInstance().recv(getHandle(), buffer, size, 0);
  });
  // Success with no bytes means the connection has ended: false if this side closed it, otherwise
  // an exception with code 0.
  if (!received || data.size() > 0) return received;
  if (isClosed()) return false;
  throw WinSockException("Socket", 0);
}

}  // namespace kiv
