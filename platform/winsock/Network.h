#pragma once
// What the computer knows about its network. It may have one of its own, from lines of computer.conf:
//
//   interface 127.7.0.1/255.255.255.0 0200000000FE    an own address, its network, and the adapter's number
//   route 10.0.0.0/255.0.0.0 127.7.0.1                a network behind that, and the own address that leads there
//   alive 127.7.0.99                                  who answers "ping" besides the computer itself, and devices
//
// Then nothing else can be reached, so that no test ever touches a real network. Without an interface there it has
// the machine's.
//
// Addresses are numbers: 192.168.1.10 is 0xC0A8010A.

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/Inner.h"

namespace platform {

struct NetworkInterface {
  uint32_t address = 0;
  uint32_t mask = 0;
  std::array<uint8_t, 6> hardware{};
  bool isLoopback = false;

  uint32_t broadcast() const { return address | ~mask; }
  bool reaches(uint32_t other) const { return ((address ^ other) & mask) == 0; }
};

/// Those that are up.
PLATFORM_INNER std::vector<NetworkInterface> networkInterfaces();
/// Those by which others know this computer.
PLATFORM_INNER std::vector<NetworkInterface> outerInterfaces();

/// It has a network of its own.
PLATFORM_INNER bool isOwnNetwork();
/// The own address from which another one is reached. Nothing when there is no way.
PLATFORM_INNER std::optional<uint32_t> ownAddressTowards(uint32_t address);
/// A played device that would answer "ping" has a socket for datagrams there. Nothing is ever read from it.
constexpr uint16_t kAlivePort = 7007;
/// Whether "ping" gets an answer in a network of its own.
PLATFORM_INNER bool isAlive(uint32_t address);

/// "192.168.1.10", also "192.168.266" and 3232235786 in place of it.
PLATFORM_INNER std::optional<uint32_t> addressIn(const std::string& text);
PLATFORM_INNER std::string textOfAddress(uint32_t address);

}  // namespace platform
