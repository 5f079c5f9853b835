#pragma once
#include "transports/common/SettingsValueList.h"
#include "transports/usb/search/Usb1AuthorizationManager.h"

namespace kiv {

/// Chooses the pipes of a Cpd scanner that images come through: those that the scanner's configuration text
/// names, "SCANIN=83 BI=81 BO=2;", or else those of the setting "Usb1CpdScanEndpoints", or else all.
class Usb1CpdEndpointAuthorization : public SettingsValueList, public Usb1Authorization {
public:
  static constexpr char kName[] = "Usb1ScanEndpointAuthorization";

  Usb1CpdEndpointAuthorization();

  using Usb1Authorization::doAuthorize;
  bool doAuthorize(const UsbEndpoint& endpoint) override;
  /// Nothing stays of the scanner before.
  void doUpdate(const std::string& configurationText) override;
  void doUpdate() override;

private:
  const Usb1AuthorizationPlace place_{*this, {kName}};
};

}  // namespace kiv
