#pragma once
#include "framework/Discoverer.h"

namespace kiv {

/// Finds one kind of USB interfaces. It gives the property text of each to its observer, which is the
/// Usb1DiscovererManager: nobody else runs it, and never twice at once.
class UsbDiscoverer : public Discoverer {
public:
  /// Whether it finds interfaces of that family ("CpdPrinter" ...).
  virtual bool supportsDevice(const std::string& family) const;
};

}  // namespace kiv
