#pragma once
// The ports through which clients on other computers come in: one where they ask for the host, and a range for the
// host itself.

#include <windows.h>

namespace kiv {

inline constexpr LONG kEndpointMapperPort = 135;
inline constexpr LONG kFirstRpcPort = 5000, kLastRpcPort = 5020;

/// In the firewall, as "TCP Port 135". Answers the firewall's code.
int openTcpPort(LONG port);

/// Whether the system has been told which ports to use, by anybody.
bool hasRpcPortRange();
/// Tells it to use ours. Nobody opens them in the firewall any more once that is done, so they have to be open by then.
/// Raises what the registry refuses.
void setRpcPortRange();

}  // namespace kiv
