#include "sharing/RpcPorts.h"

#include "framework/base/Exception.h"
#include "framework/libraries/Firewall.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {
namespace {

constexpr char kRangeKey[] = "Software\\Microsoft\\RPC\\Internet";

}  // namespace

int openTcpPort(LONG port) {
  return Firewall::openPort("TCP Port " + std::to_string(port), NET_FW_IP_PROTOCOL_TCP, port);
}

bool hasRpcPortRange() {
  return registryKeyExists(kRangeKey, HKEY_LOCAL_MACHINE);
}

void setRpcPortRange() {
  // Everybody may read which ports the whole computer uses, but not choose them.
  RegistryKey range = RegistryKey::secured(kRangeKey);
  std::string list =
      std::to_string(kFirstRpcPort) + "-" + std::to_string(kLastRpcPort) + std::string(2, '\0');
  if (LONG code = RegSetValueExA(range.getHandle(), "Ports", 0, REG_MULTI_SZ,
                                 reinterpret_cast<const BYTE*>(list.data()), static_cast<DWORD>(list.size())))
    throw Win32Exception("setRpcPortRange()", code, SourcePlace::here());
  range.setValue("PortsInternetAvailable", std::string("Y"));
  range.setValue("UseInternetPorts", std::string("Y"));
}

}  // namespace kiv
