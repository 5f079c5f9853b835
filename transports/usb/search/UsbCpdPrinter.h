#pragma once
#include "transports/usb/search/UsbBidiPrinter.h"

namespace kiv {

class UsbCpdPrinter : public UsbBidiPrinter {
public:
  explicit UsbCpdPrinter(const std::string& properties);
};

}  // namespace kiv
