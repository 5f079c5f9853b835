#pragma once
#include "bce/Bce.h"
#include "client/loader/KivClient.h"

namespace kiv::bce {

/// A device that says nothing of its port counts as one on USB.
DWORD getPortType(KivClient& client, Device device);

/// Whether the device can be on a port of the type that a program gives with its calls. Devices have their handles in a
/// range for each way to connect them.
bool fitsPort(Device device, DWORD portType);

}  // namespace kiv::bce
