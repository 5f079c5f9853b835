#include "transports/usb/connections/Usb1Visitor.h"

#include "transports/common/VisitAs.h"

namespace kiv {

void Usb1Visitor::doAtUsb1NpaProtocol(Connectable& component, Connectable* from) {
  doAtPrintProtocol(component, from);
}

void Usb1Visitor::doAtUsb1PrintProtocol(Connectable& component, Connectable* from) {
  doAtPrintProtocol(component, from);
}

void Usb1Visitor::doAtUsb1PrintAdapter(Connectable& component, Connectable* from) {
  doAtPrintAdapter(component, from);
}

void Usb1Visitor::doAtUsb1NpaWrapPrintProtocol(Connectable& component, Connectable* from) {
  doAtPrintProtocol(component, from);
}

void Usb1Visitor::doAtUsb1LocalScanProtocol(Connectable& component, Connectable* from) {
  doAtPrintProtocol(component, from);
}

void Usb1Visitor::doAtUsb1EscProtocol(Connectable& component, Connectable* from) {
  doAtPrintProtocol(component, from);
}

void Usb1Visitor::doAtUsb1EscDataProtocol(Connectable& component, Connectable* from) {
  doAtPrintProtocol(component, from);
}

void Usb1Visitor::doAtUsb1Session(Connectable& component, Connectable* from) {
  doAtGeneric(component, from);
}

void Usb1Visitor::doAtUsb1ObjectStoreProtocol(Connectable& component, Connectable* from) {
  doAtPrintProtocol(component, from);
}

void Usb1Visitor::visit(AtComponent at, Connectable& component, Visitor& visitor) {
  visitAs(at, component, visitor);
}

}  // namespace kiv
