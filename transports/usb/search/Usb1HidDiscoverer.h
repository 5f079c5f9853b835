#pragma once
#include "transports/usb/search/Usb1DiscovererManager.h"

namespace kiv {

/// Finds panels of buttons. They know no port: the manager gives them that of their device's printer. The
/// parameters' ids, when there are both, and the serial number choose among them.
class Usb1HidDiscoverer : public UsbDiscoverer {
public:
  Usb1HidDiscoverer();

private:
  std::vector<UsbDevice> enumerate(const std::string& parameters) override;

  const Usb1DiscovererManager::Place place_{*this};
};

}  // namespace kiv
