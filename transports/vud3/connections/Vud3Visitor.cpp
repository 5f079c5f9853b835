#include "transports/vud3/connections/Vud3Visitor.h"

namespace kiv {

void Vud3Visitor::doAtVud3Discoverer(Connectable& component, Connectable* from) {
  doAtPrintAdapter(component, from);
}

void Vud3Visitor::doAtVud3TcpAdapter(Connectable& component, Connectable* from) {
  doAtPrintAdapter(component, from);
}

void Vud3Visitor::doAtVud3UdpAdapter(Connectable& component, Connectable* from) {
  doAtPrintAdapter(component, from);
}

void Vud3Visitor::doAtVud3Protocol(Connectable& component, Connectable* from) {
  doAtPrintProtocol(component, from);
}

void Vud3Visitor::doAtVud3Session(Connectable& component, Connectable* from) {
  doAtGeneric(component, from);
}

void Vud3Visitor::doAtVud3PrintSession(Connectable& component, Connectable* from) {
  doAtGeneric(component, from);
}

void Vud3Visitor::doAtVud3NpaProtocol(Connectable& component, Connectable* from) {
  doAtPrintProtocol(component, from);
}

void Vud3Visitor::atVud3ConfigurationSession(Connectable& component, Connectable* from) {
  doAtGeneric(component, from);
}

void Vud3Visitor::doAtVud3EscProtocol(Connectable& component, Connectable* from) {
  doAtPrintProtocol(component, from);
}

void Vud3Visitor::doAtVud3HidConnection(Connectable& component, Connectable* from) {
  doAtMux(component, from);
}

void Vud3Visitor::doAtVud3HidReportListener(Connectable& component, Connectable* from) {
  doAtPrintAdapter(component, from);
}

void Vud3Visitor::doAtVud3HidSession(Connectable& component, Connectable* from) {
  doAtGeneric(component, from);
}

void Vud3Visitor::doAtVud3ScanSession(Connectable& component, Connectable* from) {
  doAtGeneric(component, from);
}

void Vud3Visitor::doAtVud3UdpListener(Connectable& component, Connectable* from) {
  doAtPrintAdapter(component, from);
}

}  // namespace kiv
