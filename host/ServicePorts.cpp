#include "host/ServicePorts.h"

#include "framework/Firewall.h"
#include "framework/LocalizedSettings.h"
#include "framework/RegistryKey.h"

namespace kiv {
namespace {

constexpr char kRangeKey[] = "Software\\Microsoft\\RPC\\Internet";
constexpr LONG kEndpointMapper = 135;
constexpr LONG kFirst = 5000, kLast = 5020;

void openPort(LONG port) {
  bool isOpen;
  Firewall::isPortOpen(NET_FW_IP_PROTOCOL_TCP, port, isOpen);
  if (!isOpen) Firewall::openPort("TCP Port " + std::to_string(port), NET_FW_IP_PROTOCOL_TCP, port);
}

}  // namespace

void openServicePorts() {
  if (!Firewall::isModificationAllowed()) return;
  DWORD enabled = 0;
  LocalizedSettings().getLongDefault("Settings\\", "PeerToPeerFirewallExceptionsEnabled", enabled, 0,
                                     kProductKey);
  if (!enabled) return;
  openPort(kEndpointMapper);
  if (registryKeyExists(kRangeKey, HKEY_LOCAL_MACHINE)) return;
  // Everybody may read which ports the whole computer uses, but not choose them.
  RegistryKey range = RegistryKey::secured(kRangeKey);
  std::string ports = std::to_string(kFirst) + "-" + std::to_string(kLast) + std::string(2, '\0');
  RegSetValueExA(range.getHandle(), "Ports", 0, REG_MULTI_SZ, reinterpret_cast<const BYTE*>(ports.data()),
                 static_cast<DWORD>(ports.size()));
  range.setValue("PortsInternetAvailable", std::string("Y"));
  range.setValue("UseInternetPorts", std::string("Y"));
  for (LONG port = kFirst; port <= kLast; ++port) openPort(port);
}

}  // namespace kiv
