#pragma once
// The networks beyond its own in which the transport searches. The GUI knows their addresses; the transport's
// discovery defaults have a mask with each:
//
//   <LocalSubnet>1</LocalSubnet><RemoteSubnets>192.168.5.7:255.255.255.0;172.16.3.4:255.255.0.0;</RemoteSubnets>

#include <vector>

#include "ui/network/GuiInterface.h"

namespace kiv {

/// Anybody may have written the text: an address that is too long to be one is left out.
std::vector<GuiSubnet> listRemoteSubnets(const std::string& discoveryDefaults);

/// The defaults for a search here and in these networks. Raises when this computer has no sockets.
std::string makeDiscoveryDefaults(const GuiSubnet* subnets, LONG count);

}  // namespace kiv
