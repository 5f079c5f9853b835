#pragma once
#include "transports/usb/search/Usb1DiscovererManager.h"

namespace kiv {

/// Finds scanners. They know no port and no family: the manager sees at their device's printer what they are.
/// Each run empties UsbDevices.
class Usb1ScanDiscoverer : public UsbDiscoverer {
public:
  Usb1ScanDiscoverer();

private:
  std::vector<UsbDevice> enumerate(const std::string& parameters) override;

  const Usb1DiscovererManager::Place place_{*this};
};

}  // namespace kiv
