#pragma once
#include "transports/usb/search/UsbBidiPrinter.h"

namespace kiv {

class UsbBpdPrinter : public UsbBidiPrinter {
public:
  explicit UsbBpdPrinter(const std::string& properties);
};

}  // namespace kiv
