#include "transports/usb/UsbDiscoverer.h"

namespace kiv {

bool UsbDiscoverer::supportsDevice(const std::string&) const {
  return false;
}

}  // namespace kiv
