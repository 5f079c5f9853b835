#include "host/ServicePorts.h"

#include "framework/libraries/Firewall.h"
#include "framework/settings/LocalizedSettings.h"
#include "sharing/RpcPorts.h"

namespace kiv {
namespace {

void openPort(LONG port) {
  bool isOpen;
  Firewall::isPortOpen(NET_FW_IP_PROTOCOL_TCP, port, isOpen);
  if (!isOpen) openTcpPort(port);
}

}  // namespace

void openServicePorts() {
  if (!Firewall::isModificationAllowed()) return;
  DWORD enabled = 0;
  LocalizedSettings().getLongDefault("Settings\\", "PeerToPeerFirewallExceptionsEnabled", enabled, 0,
                                     kProductKey);
  if (!enabled) return;
  openPort(kEndpointMapperPort);
  if (hasRpcPortRange()) return;
  for (LONG port = kFirstRpcPort; port <= kLastRpcPort; ++port) openPort(port);
  setRpcPortRange();
}

}  // namespace kiv
