#include "transports/usb/search/UsbHid.h"

#include <hidsdi.h>

#include "framework/base/StringBuilder.h"
#include "transports/usb/search/UsbInterfaceFile.h"

namespace kiv {
namespace {

HIDD_ATTRIBUTES readAttributes(const UsbInterfaceFile& panel) {
  HIDD_ATTRIBUTES attributes{};
  attributes.Size = sizeof attributes;
  if (!panel || !HidD_GetAttributes(panel.get(), &attributes)) return {};
  return attributes;
}

}  // namespace

DWORD UsbHid::readVendorId(const std::string& path) {
  return readAttributes(UsbInterfaceFile(path)).VendorID;
}

DWORD UsbHid::readProductId(const std::string& path) {
  return readAttributes(UsbInterfaceFile(path)).ProductID;
}

DWORD UsbHid::readInputReportLength(const std::string& path) {
  UsbInterfaceFile panel(path);
  PHIDP_PREPARSED_DATA data;
  if (!panel || !HidD_GetPreparsedData(panel.get(), &data)) return 0;
  HIDP_CAPS capabilities{};
  bool known = HidP_GetCaps(data, &capabilities) == HIDP_STATUS_SUCCESS;
  HidD_FreePreparsedData(data);
  return known ? capabilities.InputReportByteLength : 0;
}

std::string UsbHid::readSerialNumber(const std::string& path) {
  UsbInterfaceFile panel(path);
  char16_t number[512] = {};
  if (readAttributes(panel).Size == 0 || !HidD_GetSerialNumberString(panel.get(), number, sizeof number))
    return "";
  return toNarrowString(number, std::size(number));
}

}  // namespace kiv
