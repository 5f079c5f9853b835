#include "transports/ip/LocalHost.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "transports/ip/IpAddress.h"
#include "transports/ip/IpLibrary.h"
#include "transports/ip/UdpSocket.h"

namespace kiv {
namespace {

/// The mask of the interface with that address; 0 when none is up.
DWORD findNetmask(DWORD address) {
  IpLibrary& library = IpLibrary::getInstance();
  UdpSocket socket;
  socket.bind({address, 0});
  INTERFACE_INFO interfaces[64];
  DWORD size = 0;
  library.WSAIoctl(socket.getHandle(), SIO_GET_INTERFACE_LIST, nullptr, 0, interfaces, sizeof interfaces,
                   &size, nullptr, nullptr);
  for (size_t i = 0; i < size / sizeof *interfaces; ++i)
    if (interfaces[i].iiFlags & IFF_UP &&
        library.ntohl(interfaces[i].iiAddress.AddressIn.sin_addr.s_addr) == address)
      return library.ntohl(interfaces[i].iiNetmask.AddressIn.sin_addr.s_addr);
  return 0;
}

}  // namespace

std::vector<DWORD> LocalHost::getAddresses() const {
  std::vector<DWORD> addresses;
  guard([&] {
    IpLibrary& library = IpLibrary::getInstance();
    char name[256] = {};
    if (library.gethostname(name, sizeof name) != 0) return;
    const HOSTENT* host = library.gethostbyname(name);
    for (char** next = host ? host->h_addr_list : nullptr; next && *next; ++next) {
      ULONG address;
      std::copy_n(*next, sizeof address, reinterpret_cast<char*>(&address));
      addresses.push_back(library.ntohl(address));
    }
  });
  return addresses;
}

bool LocalHost::getAddress(WORD index, DWORD& address) const {
  std::vector<DWORD> addresses = getAddresses();
  if (index >= addresses.size()) return false;
  address = addresses[index];
  return true;
}

bool LocalHost::getNetmask(WORD index, DWORD& mask) const {
  mask = 0;
  DWORD address;
  if (getAddress(index, address)) guard([&] { mask = findNetmask(address); });
  return mask != 0;
}

bool LocalHost::getSubnet(WORD index, DWORD& subnet) const {
  DWORD address, mask;
  if (!getAddress(index, address) || !getNetmask(index, mask)) return false;
  subnet = address & mask;
  return true;
}

bool LocalHost::getBroadcast(WORD index, DWORD& broadcast) const {
  DWORD mask;
  if (!getSubnet(index, broadcast) || !getNetmask(index, mask)) return false;
  broadcast |= ~mask;
  return true;
}

bool LocalHost::isLocalAddress(DWORD address) const {
  return std::ranges::count(getAddresses(), address) > 0;
}

DWORD LocalHost::getHostMaskFor(DWORD address) const {
  DWORD hostMask = 0;
  const WORD count = getAddressCount();
  for (WORD index = 0; index < count; ++index) {
    DWORD own, mask;
    if (getAddress(index, own) && (own & classfulNetmask(own)) == (address & classfulNetmask(address)) &&
        getNetmask(index, mask))
      hostMask = ~mask;
  }
  return hostMask;
}

}  // namespace kiv
