#pragma once
#include <string_view>
#include <vector>

#include "platform/laws/Descriptor.h"
#include "platform/usb/Bus.h"

namespace platform {

/// The interfaces of every device that is there at this moment, in the order of plugging.
std::vector<std::vector<BusEntry>> pluggedDevices();

/// A connection to the interface or pipe of that path; none when no device has it.
Descriptor connectToDevice(std::string_view path);

}  // namespace platform
