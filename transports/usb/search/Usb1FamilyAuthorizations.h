#pragma once
// The filters of the device families. Each is registered for as long as it lives.

#include "transports/usb/search/Usb1AuthorizationManager.h"
#include "transports/usb/search/Usb1VidPidAuthorization.h"

namespace kiv {

/// Has two switches more, under "Filters": with "Filtering" = 0 it serves every printer, and with "Oem" a
/// listed model only when the printer says that it is of the product's brand.
class Usb1BpdPrinterAuthorization : public Usb1VidPidAuthorization {
public:
  using Usb1Authorization::doAuthorize;
  bool doAuthorize(const UsbDevice& device) override;

private:
  const Usb1AuthorizationPlace place_{*this, {"BpdPrinter"}};
};

class Usb1CpdPrinterAuthorization : public Usb1VidPidAuthorization {
public:
  using Usb1Authorization::doAuthorize;
  bool doAuthorize(const UsbDevice& device) override;

private:
  const Usb1AuthorizationPlace place_{*this, {"CpdPrinter"}};
};

class Usb1CpdHidAuthorization : public Usb1VidPidAuthorization {
public:
  using Usb1Authorization::doAuthorize;
  bool doAuthorize(const UsbDevice& device) override;

private:
  const Usb1AuthorizationPlace place_{*this, {"CpdHid"}};
};

/// Looks at the pairs only: many a device of a listed vendor scans in a way that is not ours.
class Usb1ScanAuthorization : public Usb1VidPidAuthorization {
public:
  using Usb1Authorization::doAuthorize;
  bool doAuthorize(const UsbDevice& device) override;

private:
  const Usb1AuthorizationPlace place_{*this, {"BpdScanner", "CpdScanner"}};
};

}  // namespace kiv
