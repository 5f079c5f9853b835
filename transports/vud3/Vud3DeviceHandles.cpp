#include "transports/vud3/Vud3DeviceHandles.h"

#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {

bool Vud3DeviceHandles::get(const std::string& properties, DWORD& handle) {
  handle = 0;
  std::string address;
  DWORD port;
  if (getStringProperty(properties, property::kAddress, address) ||
      getLongProperty(properties, property::kIpPort, port))
    return false;
  bool found = false;
  int code = guard([&] { found = handles_.get(address + "_" + std::to_string(port), handle); });
  if (code)
    log(category::kVud3Transport, kLogError,
        [&] { return StringBuilder("Vud3DeviceHandles::get() exception=") << code; });
  return found;
}

}  // namespace kiv
