/*
 * Wraps print data if the settings allow it, and passes the packets down as visits.
 */
#include "transports/usb/Usb1NpaWrapPrintProtocol.h"

#include "framework/LocalizedSettings.h"
#include "framework/TransportNames.h"
#include "transports/usb/VisitBelow.h"

namespace kiv {
namespace {

bool isWrappingOn() {
  // Wrapping is on unless the setting is 0. It is read once for each object, so a change affects
  // only connections made later.
  DWORD value = 1;
  LocalizedSettings().getLongDefault("Usb1\\Settings\\", "Usb1NpaWrapping", value, 1, kProductKey);
  return value != 0;
}

}  // namespace

Usb1NpaWrapPrintProtocol::Usb1NpaWrapPrintProtocol(size_t packetSize, bool isAcknowledged)
    : Usb1Visited(packetSize, isAcknowledged, isWrappingOn()) {}

void Usb1NpaWrapPrintProtocol::doWrite(Data& data) {
  log(category::kUsb1Transport, kLogDetail, "NpaWrapping");
  Usb1Visited::doWrite(data);
}

void Usb1NpaWrapPrintProtocol::send(Data& packet) {
  visitBelow(*this, visitor::kNpaData, packet);
}

}  // namespace kiv
