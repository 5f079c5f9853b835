#include "transports/zez1/search/Zez1DeviceText.h"

#include "framework/base/StringBuilder.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/ip/IpAddress.h"

namespace kiv {

Data getZez1MacAddress(const std::string& properties) {
  BYTE mac[6];
  DWORD length;
  const int code = getByteArrayProperty(properties, property::kMacAddress, mac, sizeof mac, length);
  return code == ERROR_SUCCESS && length == sizeof mac ? Data(mac, sizeof mac) : Data();
}

bool isSameZez1Printer(const std::string& properties, const std::string& others) {
  const Data mac = getZez1MacAddress(properties);
  return mac.size() > 0 && textOf(mac) == textOf(getZez1MacAddress(others));
}

std::string makeZez1DeviceKey(const Data& macAddress, DWORD port) {
  return (StringBuilder(macAddress.data(), macAddress.size()) << "_" << port).str();
}

bool isZez1DhcpAddress(DWORD address) {
  return address == 0 || address == kDhcpAddress;
}

}  // namespace kiv
