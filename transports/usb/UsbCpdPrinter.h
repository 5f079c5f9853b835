#pragma once
#include "transports/usb/UsbBidiPrinter.h"

namespace kiv {

class UsbCpdPrinter : public UsbBidiPrinter {
public:
  explicit UsbCpdPrinter(const std::string& properties);
};

}  // namespace kiv
