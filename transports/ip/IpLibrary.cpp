#include "transports/ip/IpLibrary.h"

#include "framework/base/Singleton.h"
#include "transports/ip/WinSockException.h"

namespace kiv {
namespace {

Singleton<IpLibrary> instance;

}  // namespace

IpLibrary& IpLibrary::getInstance() {
  return instance.get([] { return new IpLibrary; });
}

void IpLibrary::destroyInstance() {
  instance.destroy();
}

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
