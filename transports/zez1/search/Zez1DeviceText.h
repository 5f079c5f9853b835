#pragma once
#include <windows.h>

#include <string>

#include "framework/base/Data.h"
#include "transports/ip/NetworkDiscoverer.h"

namespace kiv {

// What the property text of a printer says of where it is.

/// Empty unless it has exactly six bytes.
Data getZez1MacAddress(const std::string& properties);
/// Whether two texts are of the same printer, by their hardware addresses.
bool isSameZez1Printer(const std::string& properties, const std::string& others);
/// What tells it apart from all others: "0200001a2b3c_38184".
std::string makeZez1DeviceKey(const Data& macAddress, DWORD port);

/// 0 and kDhcpAddress: the printer is to look for an address itself.
bool isZez1DhcpAddress(DWORD address);

}  // namespace kiv
