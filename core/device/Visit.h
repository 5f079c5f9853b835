#pragma once
#include "core/device/Device.h"

namespace kiv {

/// Has the device's transport carry out an operation: its visitor of that name travels along the connection
/// with the data, and goes back to the transport in any case. Answers the visitor's result: a Win32 code, 1
/// when the transport has no such operation.
int visit(Device& device, Connectable& connection, const std::string& visitorName, Data* data = nullptr);

/// The same for a request that the device answers. What it sends arrives at the device's observers before
/// this returns; how long to wait is the transport's business. A request that got no answer fails with the
/// transport's code, such as 1460.
int exchange(Device& device, Connectable& connection, const std::string& visitorName, Data& request);

}  // namespace kiv
