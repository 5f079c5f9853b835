#pragma once
#include "transports/usb/search/UsbDevice.h"

namespace kiv {

/// Decides which devices, or which pipes of a device, the product serves. The Usb1AuthorizationManager asks it,
/// one call at a time.
class Usb1Authorization {
public:
  Usb1Authorization() = default;
  Usb1Authorization(const Usb1Authorization&) = delete;
  virtual ~Usb1Authorization() = default;

  /// Both refuse what the filter is not made for.
  virtual bool doAuthorize(const UsbEndpoint& endpoint);
  virtual bool doAuthorize(const UsbDevice& device);
  /// What a Cpd scanner says about its pipes.
  virtual void doUpdate(const std::string& configurationText);
  /// Reads the settings again.
  virtual void doUpdate();
};

}  // namespace kiv
