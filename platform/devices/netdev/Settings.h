#pragma once
#include <cstdint>
#include <string>

namespace platform {

/// What a device on the network is and has. Other hosts find it by a broadcast, which it answers with this; and by
/// another one they give it a new address.
struct NetworkSettings {
  uint32_t address = 0;
  uint32_t mask = 0xFFFFFF00;
  std::string hardware;      // six bytes
  int usbPort = 1;           // the socket of the network adapter that the printer is plugged into
  std::string product;       // vendor and product in hexadecimal: "12AB3456"
  bool isAutomatic = false;  // the address comes from a server

  /// "127.7.0.20,0200001A2B3C,1,12AB3456". Throws std::invalid_argument.
  static NetworkSettings parse(const std::string& text);

  uint32_t broadcast() const { return address | ~mask; }
  uint32_t gateway() const { return (address & mask) + 1; }
  /// On the wire each byte of the hardware address has its bits the other way round.
  std::string wireHardware() const;
};

/// The one question that is asked there.
bool isDiscoveryQuery(const std::string& datagram);
/// A DNS message with one text record.
std::string discoveryAnswer(const NetworkSettings& settings);

/// A request that sets the address of one device:
///
///   'HCP1' 00 01 | hardware address | 00*10 | address until now | 00 01 00 00 | size, 4 bytes | lines
struct AddressRequest {
  std::string hardware;  // as on the wire
  uint32_t oldAddress = 0;
  bool isAutomatic = false;
  uint32_t address = 0, mask = 0, gateway = 0;
  std::string mistake = {};  // what is wrong with it; then nothing else counts

  static AddressRequest parse(const std::string& datagram);
};
/// 0: done, 1: the password was wrong, others: it did not work.
std::string addressAnswer(const NetworkSettings& settings, size_t status);

}  // namespace platform
