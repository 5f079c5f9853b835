#pragma once
#include "transports/vud3/connections/Vud3InternalVisitors.h"

namespace kiv {

/// What people see of this computer at a device, as the shared settings say:
///
///   "HostInfo"   <CodePage>1252</CodePage><PcName>DESK</PcName><PinNumber>0000</PinNumber>
///   "UniqueId"   6 bytes that tell computers with the same name apart
///
/// They are created when they are missing, with the computer's name, no PIN ("0000") and the address of its network
/// adapter.
Vud3HostRegistration readHostInfo();

/// Whether the settings name another PC or PIN by now.
bool isHostInfoChanged(const Vud3HostRegistration& known);

}  // namespace kiv
