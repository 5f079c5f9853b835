#pragma once
// Where a search for devices asks. Other networks than the own ones come from a setting, each as an address
// and a mask:
//
//   10.1.2.0:255.255.255.0;192.168.7.0:255.255.255.0;

#include <string>
#include <vector>

#include "transports/ip/UdpEndpoint.h"

namespace kiv {

/// The networks of this computer's interfaces.
std::vector<UdpEndpoint> getLocalNetworks(WORD port);
/// Those of a setting. What stands behind the last ";" does not count.
std::vector<UdpEndpoint> getRemoteNetworks(const std::string& subnets, WORD port);
/// Adds each network of a setting once more, twice as large.
void widenRemoteSubnets(std::string& subnets);

}  // namespace kiv
