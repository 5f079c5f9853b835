#pragma once
#include <optional>
#include <string>
#include <vector>

#include "framework/base/Data.h"

namespace kiv {

/// A printer in a socket of a network adapter.
struct PrintServer {
  DWORD address;
  WORD port;
  Data hardwareAddress;
};

/// Asks all sockets of all adapters at once, and hears for a second who is there. In the order of their addresses.
std::vector<PrintServer> findPrintServers(const std::vector<DWORD>& addresses);

// An adapter has four sockets, each with a port of its own and the name of what it takes: "Lpt1", "Com1", "Usb1",
// "Usb2".

std::string getPortType(WORD port);
/// Anything else is taken for the first one.
WORD findPort(const std::string& portType);

/// By a dotted address or a name; nothing when nobody knows it.
std::optional<DWORD> findAddress(const std::string& host);

}  // namespace kiv
