/*
 * Receives datagrams, with or without their sender, and waits a limited time for one to arrive.
 */
#include "transports/ip/UdpSocket.h"

#include "transports/ip/IpLibrary.h"

namespace kiv {

bool UdpSocket::receive(Data& data) {
  SocketAddress sender;
  return receiveFrom(data, sender);
}

bool UdpSocket::receiveFrom(Data& data, SocketAddress& sender) {
  return receiveWith(data, [&](char* buffer, int size) {
    sender.clear();
    // recvfrom overwrites the size, so each call must start with the full one.
    int addressSize = sender.size();
    return IpLibrary::getInstance().recvfrom(getHandle(), buffer, size, 0, sender.getRecord(), &addressSize);
  });
}

bool UdpSocket::hasArrived(DWORD milliseconds) const {
  FD_SET readable{1, {getHandle()}};
  // 2500 ms become 2 s and 500,000 µs. A timeout gives 0 and a failure -1, so both answer false.
  const TIMEVAL limit{static_cast<LONG>(milliseconds / 1000), static_cast<LONG>(milliseconds % 1000 * 1000)};
  return IpLibrary::getInstance().select(0, &readable, nullptr, nullptr, &limit) == 1;
}

}  // namespace kiv
