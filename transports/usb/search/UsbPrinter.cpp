#include "transports/usb/search/UsbPrinter.h"

#include <usbprint.h>

#include <algorithm>
#include <array>

#include "framework/base/Lowercase.h"
#include "framework/base/StringBuilder.h"
#include "protocols/properties/PersistenceStore.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/usb/search/UsbInterfaceFile.h"

namespace kiv {
namespace {

constexpr size_t kLengthBytes = 2;

// The four digits behind the label.
WORD parseId(const std::string& instanceId, const char* label) {
  size_t at = toLower(instanceId).find(label);
  if (at == instanceId.npos || instanceId.size() < at + 7) return 0;
  return hexToUShort("x" + instanceId.substr(at + 4, 4));
}

}  // namespace

std::string UsbPrinter::readDeviceId(const std::string& path) {
  UsbInterfaceFile printer(path, GENERIC_WRITE, FILE_SHARE_WRITE);
  std::array<char, 1024> id;
  return {id.data(), printer.ask(IOCTL_USBPRINT_GET_1284_ID, std::array<char, 16>{}, id)};
}

std::string UsbPrinter::getDeviceIdText(const std::string& deviceId) {
  return deviceId.substr(std::min(kLengthBytes, deviceId.size()));
}

bool UsbPrinter::isCpdDeviceId(const std::string& deviceId) {
  if (deviceId.size() < 8) return false;
  std::string text = getDeviceIdText(deviceId).c_str();
  return toLower(text).find("cpdnpa00") != text.npos;
}

std::string UsbPrinter::getFamily(const std::string& deviceId) {
  return isCpdDeviceId(deviceId) ? "CpdPrinter" : "BpdPrinter";
}

WORD UsbPrinter::parseVid(const std::string& instanceId) {
  return parseId(instanceId, "vid_");
}

WORD UsbPrinter::parsePid(const std::string& instanceId) {
  return parseId(instanceId, "pid_");
}

std::string UsbPrinter::getStoredSerialNumber() const {
  std::string record, number;
  if (PersistenceStore::getInstance().getEntry("PrinterStore", getHandle(), record) == ERROR_SUCCESS)
    getStringProperty(record, property::kSerialNumber, number);
  return number;
}

}  // namespace kiv
