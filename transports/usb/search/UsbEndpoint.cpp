#include "transports/usb/search/UsbEndpoint.h"

#include <iterator>

#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

constexpr const char* kTypeNames[] = {"BULK_IN",   "BULK_OUT",       "CONTROL",
                                      "INTERRUPT", "ISOCHRONOUS_IN", "ISOCHRONOUS_OUT"};

constexpr struct {
  const char *type, *maxPacketSize, *devicePathSuffix;
} kPlaceProperties[UsbEndpoint::kPlaces] = {
    {property::kEndpoint1Type, property::kEndpoint1MaxPacketSize, property::kEndpoint1DevicePathSuffix},
    {property::kEndpoint2Type, property::kEndpoint2MaxPacketSize, property::kEndpoint2DevicePathSuffix},
    {property::kEndpoint3Type, property::kEndpoint3MaxPacketSize, property::kEndpoint3DevicePathSuffix}};

}  // namespace

UsbEndpoint::UsbEndpoint(size_t place, const std::string& properties) {
  if (place >= kPlaces) return;
  std::string name;
  getStringProperty(properties, kPlaceProperties[place].type, name);
  setTypeFromName(name);
  getLongProperty(properties, kPlaceProperties[place].maxPacketSize, maxPacketSize);
  maxPacketSize = usablePacketSize(maxPacketSize);
  getStringProperty(properties, kPlaceProperties[place].devicePathSuffix, devicePathSuffix);
}

std::string UsbEndpoint::getProperties(size_t place) const {
  std::string properties;
  if (place >= kPlaces) return properties;
  setStringProperty(properties, kPlaceProperties[place].type, getTypeName());
  setLongProperty(properties, kPlaceProperties[place].maxPacketSize, maxPacketSize);
  setStringProperty(properties, kPlaceProperties[place].devicePathSuffix, devicePathSuffix);
  return properties;
}

bool UsbEndpoint::isListed(size_t place, const std::string& properties) {
  DWORD size;
  return place < kPlaces &&
         getLongProperty(properties, kPlaceProperties[place].maxPacketSize, size) == ERROR_SUCCESS;
}

std::string UsbEndpoint::getTypeName() const {
  return static_cast<size_t>(type) < std::size(kTypeNames) ? kTypeNames[type] : "";
}

void UsbEndpoint::setTypeFromName(const std::string& name) {
  for (size_t i = 0; i < std::size(kTypeNames); ++i)
    if (name == kTypeNames[i]) type = static_cast<Type>(i);
}

}  // namespace kiv
