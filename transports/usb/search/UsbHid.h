#pragma once
#include "transports/usb/search/UsbDevice.h"

namespace kiv {

/// The record of a panel of buttons.
class UsbHid : public UsbDevice {
public:
  UsbHid() {
    setUsbName("UsbHid");
    setDevice("CpdHid");
  }

  /// The handle that belongs to the port of the device's printer.
  static DWORD makeHandle(DWORD portNumber) { return 0x2000 | ((portNumber + 200) & 0x7FF); }

  // What the panel at a path tells: 0 or an empty text when it does not.

  static DWORD readVendorId(const std::string& path);
  static DWORD readProductId(const std::string& path);
  static DWORD readInputReportLength(const std::string& path);
  static std::string readSerialNumber(const std::string& path);
};

}  // namespace kiv
