#include "transports/ip/SocketAddress.h"

#include "transports/ip/IpAddress.h"
#include "transports/ip/IpLibrary.h"

namespace kiv {

SocketAddress::SocketAddress(DWORD address, WORD port) : SocketAddress() {
  IpLibrary& library = IpLibrary::getInstance();
  record_.sin_addr.s_addr = library.htonl(address);
  record_.sin_port = library.htons(port);
}

SocketAddress::SocketAddress(const std::string& text, WORD port)
    : SocketAddress(parseIpAddress(text), port) {}

DWORD SocketAddress::getAddress() const {
  return IpLibrary::getInstance().ntohl(record_.sin_addr.s_addr);
}

WORD SocketAddress::getPort() const {
  return IpLibrary::getInstance().ntohs(record_.sin_port);
}

std::string SocketAddress::toString() const {
  return formatIpAddress(getAddress()) + ":" + std::to_string(getPort());
}

}  // namespace kiv
