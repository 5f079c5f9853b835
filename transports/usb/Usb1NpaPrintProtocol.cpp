/*
 * Writes packets through NpaProtocol and hands them to the components below as a visit for
 * non-blocking writing, not as an ordinary write.
 */
#include "transports/usb/Usb1NpaPrintProtocol.h"

#include "framework/TransportNames.h"
#include "transports/usb/VisitBelow.h"

namespace kiv {

void Usb1NpaPrintProtocol::doWriteNpa(Data& packet) {
  TraceScope trace(category::kUsb1Transport, "Usb1NpaPrintProtocol::doWriteNpa(NpaData): ", kLogEvent);
  NpaProtocol::doWriteNpa(packet);
  // Only the trace gets these names; the packet keeps its status for the caller.
  if (packet.getStatus() == ERROR_TIMEOUT) trace.setResult("QEN_ERROR_TIMEOUT");
  if (packet.getStatus() == ERROR_INTERNAL_ERROR) trace.setResult("QEN_ERROR_INTERNAL_ERROR");
}

void Usb1NpaPrintProtocol::send(Data& packet) {
  visitBelow(*this, visitor::kNonBlockingWrite, packet);
}

}  // namespace kiv
