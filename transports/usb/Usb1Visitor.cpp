#include "transports/usb/Usb1Visitor.h"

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
  if (auto* ours = dynamic_cast<Usb1Visitor*>(&visitor))
    (ours->*at)(component, component.getSide(0));
  else
    visitor.setResult(ERROR_INVALID_FUNCTION);
}

}  // namespace kiv
