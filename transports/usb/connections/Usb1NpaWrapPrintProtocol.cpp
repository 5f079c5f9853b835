/*
 * Hands print packets down as a visit, for the components below to exchange, and reads the
 * wrapping switch once, at construction.
 */
#include "transports/usb/connections/Usb1NpaWrapPrintProtocol.h"

#include "framework/devices/TransportNames.h"
#include "framework/settings/Setting.h"
#include "transports/usb/connections/VisitBelow.h"

namespace kiv {

// The setting defaults to 1, so only a stored 0 turns wrapping off.
Usb1NpaWrapPrintProtocol::Usb1NpaWrapPrintProtocol(size_t packetSize, bool isAcknowledged)
    : Usb1Visited(packetSize, isAcknowledged, readSetting("Usb1NpaWrapping", 1, "Usb1\\Settings\\") != 0) {}

void Usb1NpaWrapPrintProtocol::doWrite(Data& data) {
  log(category::kUsb1Transport, kLogDetail, "NpaWrapping");
  Usb1Visited::doWrite(data);
}

void Usb1NpaWrapPrintProtocol::send(Data& packet) {
  visitBelow(*this, visitor::kNpaData, packet);
}

}  // namespace kiv
