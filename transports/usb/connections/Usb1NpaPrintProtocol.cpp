/*
 * Sends each NPA packet as a visit to the components below instead of a plain write, and names two
 * possible failures in the trace.
 */
#include "transports/usb/connections/Usb1NpaPrintProtocol.h"

#include "framework/devices/TransportNames.h"
#include "transports/usb/connections/VisitBelow.h"

namespace kiv {

void Usb1NpaPrintProtocol::doWriteNpa(Data& packet) {
  TraceScope trace(category::kUsb1Transport, "Usb1NpaPrintProtocol::doWriteNpa(NpaData): ", kLogEvent);
  NpaProtocol::doWriteNpa(packet);
  // No other code is named here; the packet keeps its status.
  if (packet.getStatus() == ERROR_TIMEOUT) trace.setResult("QEN_ERROR_TIMEOUT");
  if (packet.getStatus() == ERROR_INTERNAL_ERROR) trace.setResult("QEN_ERROR_INTERNAL_ERROR");
}

void Usb1NpaPrintProtocol::send(Data& packet) {
  visitBelow(*this, visitor::kNonBlockingWrite, packet);
}

}  // namespace kiv
