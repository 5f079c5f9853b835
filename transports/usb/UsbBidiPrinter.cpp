#include "transports/usb/UsbBidiPrinter.h"

#include "framework/Logger.h"
#include "framework/Setting.h"

namespace kiv {

std::string UsbBidiPrinter::getSerialNumber() {
  TraceScope trace(category::kUsb1Transport, [&] { return getUsbName() + "::getSerialNumber: "; });
  std::string number = readTextSetting(developmentSetting_, kUsbSettings);
  if (!number.empty()) {
    trace.log([&] { return StringBuilder(developmentSetting_) << " set."; });
  } else {
    number = getStoredSerialNumber();
    if (!number.empty()) trace.log("Found in store.");
  }
  trace.setResult(number);
  return number;
}

}  // namespace kiv
