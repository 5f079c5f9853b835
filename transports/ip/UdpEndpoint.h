#pragma once
#include <windows.h>

namespace kiv {

/// Where one asks a whole network: its broadcast address, its mask and a port.
struct UdpEndpoint {
  DWORD address;
  DWORD mask;
  WORD port;

  DWORD getSubnet() const { return address & mask; }
};

}  // namespace kiv
