#include "transports/ip/IpLibrary.h"

#include "transports/ip/WinSockException.h"

namespace kiv {

IpLibrary::IpLibrary() {
  constexpr WORD kVersion = 0x0002;
  WSADATA data;
  if (int code = WSAStartup(kVersion, &data))
    throw WinSockException("IpLibrary::IpLibrary() WSAStartup failed", code);
}

IpLibrary::~IpLibrary() {
  WSACleanup();
}

}  // namespace kiv
