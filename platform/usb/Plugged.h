#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Descriptor.h"
#include "platform/usb/Bus.h"

namespace platform {

struct PluggedDevice {
  std::string name;  // in run/usb/
  std::vector<BusEntry> interfaces;
};
using PluggedDevices = std::vector<std::shared_ptr<const PluggedDevice>>;

/// What is there at this moment, in the order of plugging.
PLATFORM_INNER PluggedDevices pluggedDevices();

/// A connection to the interface or pipe of that path; none when no device has it.
Descriptor connectToDevice(std::string_view path);

}  // namespace platform
