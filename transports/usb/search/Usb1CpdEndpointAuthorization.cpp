/*
 * Keeps the list of pipe addresses that are accepted for a Cpd scanner, filled from the settings
 * and replaced by a valid configuration text.
 */
#include "transports/usb/search/Usb1CpdEndpointAuthorization.h"

#include <cstdio>

#include "framework/log/Logger.h"

namespace kiv {

Usb1CpdEndpointAuthorization::Usb1CpdEndpointAuthorization()
    : SettingsValueList(true, {kUsbSettings, "Usb1CpdScanEndpoints", "EndpointAddress"}) {
  load();
}

bool Usb1CpdEndpointAuthorization::doAuthorize(const UsbEndpoint& endpoint) {
  return accepts(static_cast<int>(endpoint.address));
}

void Usb1CpdEndpointAuthorization::doUpdate() {
  clearValues();
  load();
}

void Usb1CpdEndpointAuthorization::doUpdate(const std::string& text) {
  // Loads the settings first, so that they stand when the text is empty or cannot be parsed.
  doUpdate();
  if (text.empty()) return;
  constexpr char kFormat[] = "SCANIN=%x BI=%x BO=%x;";
  unsigned scanIn, bulkIn, bulkOut;
  if (std::sscanf(text.c_str(), kFormat, &scanIn, &bulkIn, &bulkOut) != 3) {
    log(category::kUsb1TransportDiscovery, kLogDetail, [&] {
      return StringBuilder("Usb1CpdEndpointAuthorization::doUpdate(\"")
             << text << "\") invalid configuration info string, expected format: " << kFormat << ".";
    });
    return;
  }
  // "SCANIN=83 BI=81 BO=2;" leaves 0x81 and 0x02 in the list; SCANIN is parsed but not added.
  clearValues();
  addValue(static_cast<int>(bulkIn));
  addValue(static_cast<int>(bulkOut));
}

}  // namespace kiv
