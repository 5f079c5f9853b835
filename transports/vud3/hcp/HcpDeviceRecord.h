#pragma once
#include <string>
#include <vector>

#include "framework/base/Data.h"
#include "transports/ip/UdpEndpoint.h"

namespace kiv {

/// What a device says about itself when a search finds it, and what it is to be told to change.
struct HcpDeviceRecord {
  DWORD ipAddress = 0;
  DWORD ipMask = 0;
  DWORD ipGateway = 0;
  /// The address of its network adapter, as everybody but the device writes it: twelve upper-case digits.
  std::string macText;
  std::string localMacText;
  std::string adapterName;
  std::string ipName;
  int addressSource = 0;  // 1: from a DHCP server
  bool passwordSet = false;
  std::vector<std::string> ieee1284Ids;  // of the attached devices
  std::vector<bool> attached;
  WORD vendorId = 0;
  WORD productId = 0;
  DWORD usbPort = 1;
  /// Where the answer came from.
  UdpEndpoint network = {};

  // For a device that is to get a fixed address.
  DWORD requestedIpAddress = 0;
  DWORD requestedIpMask = 0;
  DWORD requestedIpGateway = 0;

  /// False when it has told none, or none that anybody could call.
  bool hasAddress() const;
  /// Takes over one text of the answer, `IPADDRESS "192.168.1.20"`. What it does not know it ignores.
  void readText(std::string_view text);
};

}  // namespace kiv
