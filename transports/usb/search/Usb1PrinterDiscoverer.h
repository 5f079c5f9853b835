#pragma once
#include "transports/usb/search/Usb1DiscovererManager.h"
#include "transports/usb/search/UsbInterfaceSet.h"
#include "transports/usb/search/UsbPrinter.h"

namespace kiv {

/// Finds printers: those with a port, an IEEE 1284 id and a serial number. The parameters' port name chooses
/// one.
class Usb1PrinterDiscoverer : public UsbDiscoverer {
public:
  /// The filter of that family decides which printers are asked at all.
  explicit Usb1PrinterDiscoverer(const std::string& family);

private:
  std::vector<UsbDevice> enumerate(const std::string& parameters) override;
  void getDevInfo(const GUID& interfaceClass, const std::string& parameters,
                  std::vector<UsbDevice>& printers);
  /// False when the printer is not to be reported.
  bool examine(UsbInterfaceSet& found, const std::string& portname, UsbPrinter& printer);

  const std::string family_;
  const Usb1DiscovererManager::Place place_{*this};
};

}  // namespace kiv
