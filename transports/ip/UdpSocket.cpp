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
    int addressSize = sender.size();
    return IpLibrary::getInstance().recvfrom(getHandle(), buffer, size, 0, sender.getRecord(), &addressSize);
  });
}

}  // namespace kiv
