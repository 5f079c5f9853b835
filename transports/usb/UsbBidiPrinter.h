#pragma once
#include "transports/usb/UsbPrinter.h"

namespace kiv {

/// The record of a printer that can tell its serial number.
class UsbBidiPrinter : public UsbPrinter {
public:
  /// The number that developers have set for all printers of the kind, or else the one that the device store
  /// has.
  std::string getSerialNumber();

protected:
  UsbBidiPrinter(const std::string& properties, const char* usbName, const char* developmentSetting)
      : UsbPrinter(properties), developmentSetting_(developmentSetting) {
    setUsbName(usbName);
  }

private:
  const char* const developmentSetting_;
};

}  // namespace kiv
