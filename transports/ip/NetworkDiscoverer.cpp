#include "transports/ip/NetworkDiscoverer.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "protocols/properties/PersistenceStore.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {

DWORD getNumber(const std::string& properties, const char* descriptor) {
  DWORD value;
  return getLongProperty(properties, descriptor, value) == ERROR_SUCCESS ? value : 0;
}

bool hasNumbers(const std::string& properties, std::initializer_list<const char*> descriptors) {
  return std::ranges::all_of(descriptors, [&](const char* descriptor) {
    DWORD value;
    return getLongProperty(properties, descriptor, value) == ERROR_SUCCESS;
  });
}

bool hasAddressOfSubnet(const std::string& properties, const char* asker) {
  if (!hasNumbers(properties, {property::kIpAddress, property::kSubnet, property::kIpMask}))
    throw Win32Exception(asker, ERROR_FILE_NOT_FOUND);
  const DWORD subnet = getNumber(properties, property::kSubnet);
  return (getNumber(properties, property::kIpAddress) & subnet) == subnet;
}

bool FoundDevices::add(const std::string& key, const std::string& properties, bool isConfigured) {
  DeviceMap& alike = isConfigured ? configured : unconfigured;
  const bool isFoundAgain = alike.contains(key) || configured.contains(key);
  if (isFoundAgain && !(isConfigured && isWhereItWas(properties))) return false;
  unconfigured.erase(key);
  alike.set(key, properties);
  return true;
}

FoundDevices::Place FoundDevices::placeOf(const std::string& properties) {
  Place place{{}, getNumber(properties, property::kIpAddress)};
  auto& mac = place.first;
  DWORD length;
  getByteArrayProperty(properties, property::kMacAddress, mac.data(), sizeof mac, length);
  return place;
}

bool FoundDevices::isWhereItWas(const std::string& properties) {
  if (!stored_) {
    std::vector<std::string> records;
    PersistenceStore::getInstance().getEntries("PrinterStore", records);
    stored_.emplace();
    for (const std::string& record : records) stored_->insert(placeOf(record));
  }
  return stored_->contains(placeOf(properties));
}

void FoundDevices::setHandles(DeviceHandles& handles,
                              const std::function<std::string(const std::string&)>& makeKey) {
  std::set<std::string> devices;
  for (const DeviceMap* map : {&configured, &unconfigured})
    for (const auto& [key, properties] : *map) devices.insert(makeKey(properties));
  devices.erase("");
  const DeviceHandles::Found found = handles.get(devices);
  for (DeviceMap* map : {&configured, &unconfigured})
    map->change([&](std::string& properties) {
      if (auto device = found.find(makeKey(properties)); device != found.end())
        setLongProperty(properties, property::kHandle, device->second);
    });
}

}  // namespace kiv
