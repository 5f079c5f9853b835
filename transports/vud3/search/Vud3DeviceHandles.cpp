#include "transports/vud3/search/Vud3DeviceHandles.h"

#include <algorithm>

#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/vud3/connections/Vud3ConnectionManager.h"

namespace kiv {

std::string Vud3DeviceHandles::makeKey(const std::string& properties) {
  std::string address;
  DWORD port;
  if (getStringProperty(properties, property::kAddress, address) ||
      getLongProperty(properties, property::kIpPort, port))
    return "";
  return address + "_" + std::to_string(port);
}

bool Vud3DeviceHandles::isOpen(DWORD handle) {
  constexpr std::pair<const char*, const char*> kFunctions[] = {
      {"CpdPrinter", connection::kBidi}, {"CpdScanner", connection::kBidi}, {"CpdHid", connection::kAlert}};
  return std::ranges::any_of(kFunctions, [=](const auto& function) {
    std::string device;
    setStringProperty(device, property::kDevice, function.first);
    setLongProperty(device, property::kHandle, handle);
    return Vud3ConnectionManager::getInstance().hasConnection(device, function.second);
  });
}

void Vud3DeviceHandles::logFailure(const Win32Exception& failure) {
  log(category::kVud3Transport, kLogError,
      [&] { return StringBuilder("Vud3DeviceHandles::get() exception=") << failure.getCode(); });
}

}  // namespace kiv
