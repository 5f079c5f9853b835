#include "framework/devices/Visitor.h"

#include "framework/devices/Connectable.h"

namespace kiv {

void Visitor::doAtPrintProtocol(Connectable& component, Connectable* from) {
  passOn(component, from);
}

void Visitor::doAtPrintAdapter(Connectable&, Connectable*) {}

void Visitor::doAtMux(Connectable& component, Connectable* from) {
  passOn(component, from);
}

void Visitor::doAtGeneric(Connectable& component, Connectable* from) {
  passOn(component, from);
}

void Visitor::doAtDevice(Connectable&, Connectable*) {}

void Visitor::passOn(Connectable& component, Connectable* from) {
  bool cameFromSideA = from == getDevice();
  setDevice(&component);
  if (cameFromSideA)
    component.acceptForSideB(*this);
  else
    component.acceptForSideA(*this);
}

}  // namespace kiv
