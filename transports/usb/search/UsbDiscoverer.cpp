#include "transports/usb/search/UsbDiscoverer.h"

#include <algorithm>

#include "framework/log/Logger.h"

namespace kiv {

UsbDiscoverer::UsbDiscoverer(const std::string& name, std::vector<std::string> families)
    : families_(std::move(families)) {
  setName(name);
}

bool UsbDiscoverer::supportsDevice(const std::string& family) const {
  return std::find(families_.begin(), families_.end(), family) != families_.end();
}

int UsbDiscoverer::doDiscover(const std::string& parameters) {
  TraceScope trace(category::kUsb1TransportDiscovery, [&] { return getName() + "::doDiscover: "; });
  for (const UsbDevice& device : enumerate(parameters)) {
    const std::string properties = device.getProperties();
    notify(properties);
    trace.log([&] { return "Found: " + properties; });
  }
  return ERROR_SUCCESS;
}

int UsbDiscoverer::doGetDiscoveryDefaults(char*, DWORD, DWORD*) {
  TraceScope trace(category::kUsb1TransportDiscovery,
                   [&] { return getName() + "::doGetDiscoveryDefaults: "; });
  return ERROR_SUCCESS;
}

int UsbDiscoverer::doSetDiscoveryDefaults(const std::string&) {
  TraceScope trace(category::kUsb1TransportDiscovery,
                   [&] { return getName() + "::doSetDiscoveryDefaults: "; });
  return ERROR_SUCCESS;
}

}  // namespace kiv
