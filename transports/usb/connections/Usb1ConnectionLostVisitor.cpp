#include "transports/usb/connections/Usb1ConnectionLostVisitor.h"

#include "framework/devices/ConnectionOwner.h"
#include "framework/log/Logger.h"
#include "transports/usb/connections/Usb1EscDataProtocol.h"
#include "transports/usb/connections/Usb1Session.h"

namespace kiv {

void Usb1ConnectionLostVisitor::doAtUsb1EscDataProtocol(Connectable& component, Connectable* from) {
  TraceScope trace(category::kUsb1Transport, "Usb1ConnectionLostVisitor::doAtUsb1EscDataProtocol: ");
  setResult(static_cast<Usb1EscDataProtocol&>(component).flushScanData());
  doAtPrintProtocol(component, from);
}

void Usb1ConnectionLostVisitor::doAtUsb1Session(Connectable& component, Connectable* from) {
  TraceScope trace(category::kUsb1Transport, "Usb1ConnectionLostVisitor::doAtUsb1Session: ");
  static_cast<Usb1Session&>(component).startRecovery();
  doAtGeneric(component, from);
}

void Usb1ConnectionLostVisitor::doAtDevice(Connectable& component, Connectable*) {
  TraceScope trace(category::kUsb1Transport, "Usb1ConnectionLostVisitor::doAtDevice: ");
  setResult(trace.result(static_cast<ConnectionOwner&>(component).doOnConnectionLost()));
}

}  // namespace kiv
