#pragma once
#include <vector>

#include "framework/devices/Discoverer.h"
#include "transports/usb/search/UsbDevice.h"

namespace kiv {

/// Finds the USB interfaces of one kind, and gives the property text of each to its observer. That is the
/// Usb1DiscovererManager: nobody else runs it, and never twice at once.
class UsbDiscoverer : public Discoverer {
public:
  /// Whether it finds interfaces of that family ("CpdPrinter" ...).
  bool supportsDevice(const std::string& family) const;

  int doDiscover(const std::string& parameters) override;
  // There are no defaults: the buffer stays as it is.
  int doGetDiscoveryDefaults(char* buffer, DWORD size, DWORD* needed) override;
  int doSetDiscoveryDefaults(const std::string& defaults) override;

protected:
  UsbDiscoverer(const std::string& name, std::vector<std::string> families);

private:
  /// All that are plugged in and that the product serves. The parameters are those of the search; who knows
  /// none of them ignores them.
  virtual std::vector<UsbDevice> enumerate(const std::string& parameters) = 0;

  const std::vector<std::string> families_;
};

}  // namespace kiv
