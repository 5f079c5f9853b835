#pragma once
#include <memory>
#include <vector>

#include "transports/usb/connections/Usb1StackFactory.h"
#include "transports/usb/connections/Usb1Visitor.h"
#include "transports/usb/search/Usb1Authorization.h"
#include "transports/usb/search/UsbDiscoverer.h"

namespace kiv {

/// The plug-in between its start and its end: owns all that the supported device families need. Without a
/// family it works, and finds nothing.
class Usb1Main {
public:
  // Both may be called by any thread, and twice. They answer 0 or a Win32 code.

  /// The module tells the product's settings. Nothing has begun when it fails.
  static int start(HMODULE module);
  static int end();

  /// Closes all connections that were not given back.
  ~Usb1Main();

private:
  explicit Usb1Main(HMODULE module);
  void build();

  std::vector<std::unique_ptr<Usb1StackFactory>> factories_;
  std::vector<std::unique_ptr<Usb1Visitor>> visitors_;
  std::vector<std::unique_ptr<Usb1Authorization>> authorizations_;
  std::vector<std::unique_ptr<UsbDiscoverer>> discoverers_;
};

}  // namespace kiv
