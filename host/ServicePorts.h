#pragma once

namespace kiv {

/// Lets clients on other computers through the firewall, if the setting "PeerToPeerFirewallExceptionsEnabled" says so:
/// the port where they ask for the host, and a range for the host itself. Where the system has a range already, it
/// keeps that.
void openServicePorts();

}  // namespace kiv
