#pragma once
#include "framework/devices/VisitorManager.h"
#include "transports/common/ConnectionFactory.h"

namespace kiv {

/// Gives a device another address, or has it ask a DHCP server for one. It is made for one request and waits
/// for the device to come back, which can take half a minute.
class Vud3Configurer {
public:
  /// The transport's connections and visitors, to ask whether an address is free.
  Vud3Configurer(ConnectionFactory& connections, VisitorManager& visitors)
      : connections_(connections), visitors_(visitors) {}

  /// The property text has the device's Address and the IpAddress that it is to get; kDhcpAddress means DHCP.
  /// Answers
  ///
  ///   0     done, also when the device was not seen again
  ///   87    no IpAddress
  ///   1168  no such device
  ///   1227  somebody has the address already
  ///   1241  the device has come back with another one
  ///
  /// or what HcpConfigurationOwner::configure answers.
  int setIpAddress(const std::string& properties);

  /// Whether a device has an address of the network in which it was found. Raises a Win32Exception when the
  /// property text does not say that.
  static bool isConfigured(const std::string& properties);

private:
  int enableDhcp(const std::string& properties);
  int setIpAddressDevice(const std::string& properties, DWORD address);
  bool isAddressInUse(DWORD address) const;

  ConnectionFactory& connections_;
  VisitorManager& visitors_;
};

}  // namespace kiv
