#pragma once
// Every category of the system's log, with the mask that its switch gets when it is first asked for.

#include "framework/log/LogCategory.h"

namespace kiv::category {

inline constexpr LogCategory kAll{"All", 0xFFFFFFFF};
inline constexpr LogCategory kBidi{"Bidi", 0xFFFFFFFF};
inline constexpr LogCategory kComClientBidi{"ComClientBidi", 0xFFFFFFFF};
inline constexpr LogCategory kComClient{"ComClient", 0};
inline constexpr LogCategory kCOMServer{"COMServer", 0};
inline constexpr LogCategory kCfgUtil{"CfgUtil", 0};
inline constexpr LogCategory kZez1Transport{"Zez1Transport", 0};
inline constexpr LogCategory kVud3Transport{"Vud3Transport", 0};
inline constexpr LogCategory kIp1Transport{"Ip1Transport", 0};
inline constexpr LogCategory kIp1TransportDiscovery{"Ip1TransportDiscovery", 0};
inline constexpr LogCategory kLegacyClient{"LegacyClient", 0xFFFFFFFF};
inline constexpr LogCategory kPortMonitorUI{"PortMonitorUI", 0xFFFFFFFF};
inline constexpr LogCategory kPPClient{"PPClient", 0};
inline constexpr LogCategory kPPServer{"PPServer", 0};
inline constexpr LogCategory kPrintMonitor{"PrintMonitor", 0xFFFFFFFF};
inline constexpr LogCategory kServer{"Server", 0};
inline constexpr LogCategory kServerHid{"ServerHid", 0};
inline constexpr LogCategory kSpecial{"Special", 0};
inline constexpr LogCategory kTransport{"Transport", 0};
inline constexpr LogCategory kUsb1Transport{"Usb1Transport", 0};
inline constexpr LogCategory kUsb1TransportDiscovery{"Usb1TransportDiscovery", 0};
inline constexpr LogCategory kUsb1TransportHid{"Usb1TransportHid", 0};
inline constexpr LogCategory kPar1Transport{"Par1Transport", 0};
inline constexpr LogCategory kShared{"Shared", 0};
inline constexpr LogCategory kUtility{"Utility", 0};
inline constexpr LogCategory kInstallHelper{"InstallHelper", 0};

}  // namespace kiv::category
