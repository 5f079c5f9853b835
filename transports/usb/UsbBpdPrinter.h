#pragma once
#include "transports/usb/UsbBidiPrinter.h"

namespace kiv {

class UsbBpdPrinter : public UsbBidiPrinter {
public:
  explicit UsbBpdPrinter(const std::string& properties);
};

}  // namespace kiv
