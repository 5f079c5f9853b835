#include "transports/usb/search/UsbPrinter.h"

#include <usbprint.h>

#include <algorithm>
#include <array>

#include "framework/base/Lowercase.h"
#include "framework/base/StringBuilder.h"
#include "framework/log/Logger.h"
#include "framework/settings/RegistryKey.h"
#include "protocols/properties/PersistenceStore.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/usb/search/UsbInterfaceFile.h"
#include "transports/usb/search/UsbInterfaceSet.h"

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

std::string UsbPrinter::parseSerialNumber(const std::string& instanceId) {
  const std::string last = instanceId.substr(instanceId.rfind('\\') + 1);
  return last.find('&') == last.npos ? last : "";
}

void UsbPrinter::readPort(HKEY opened) {
  try {
    RegistryKey key(opened);
    DWORD number = 0;
    if (key.getValueType("Port Number") != REG_DWORD || !key.getValue("Port Number", number)) return;
    setPortnameFromNumber(number);
    setPortNumber(number);
    setHandle(makeHandle(number));
  } catch (const Exception& failure) {
    log(category::kUsb1TransportDiscovery, kLogDetail,
        [&] { return "UsbPrinter::readPort: " + failure.getDescription(); });
  }
}

std::vector<UsbPrinter> UsbPrinter::listPlugged() {
  std::vector<UsbPrinter> printers;
  forEachUsbDevice(GUID_DEVINTERFACE_USBPRINT,
                   "UsbPrinter::listPlugged: ", [&](UsbInterfaceSet& found, const std::string& instanceId) {
                     UsbPrinter printer;
                     printer.setVid(parseVid(instanceId));
                     printer.setPid(parsePid(instanceId));
                     printer.setSerialNumber(parseSerialNumber(instanceId));
                     if (HKEY key = found.openKey(); key != INVALID_HANDLE_VALUE) printer.readPort(key);
                     if (printer.getPortNumber() != 0) printers.push_back(printer);
                   });
  return printers;
}

std::string UsbPrinter::getStoredSerialNumber() const {
  std::string record, number;
  if (PersistenceStore::getInstance().getEntry("PrinterStore", getHandle(), record) == ERROR_SUCCESS)
    getStringProperty(record, property::kSerialNumber, number);
  return number;
}

}  // namespace kiv
