#include "transports/vud3/connections/Vud3InternalVisitors.h"

#include "framework/devices/ConnectionOwner.h"
#include "transports/vud3/connections/Vud3HidReportListener.h"
#include "transports/vud3/connections/Vud3HidSession.h"
#include "transports/vud3/connections/Vud3PrintSession.h"
#include "transports/vud3/connections/Vud3Protocol.h"
#include "transports/vud3/connections/Vud3ScanSession.h"
#include "transports/vud3/connections/Vud3TcpAdapter.h"
#include "transports/vud3/connections/Vud3UdpListener.h"

namespace kiv {

void Vud3ConnectionLostVisitor::doAtDevice(Connectable& component, Connectable*) {
  setResult(static_cast<ConnectionOwner&>(component).doOnConnectionLost());
}

void Vud3ConnectionLostVisitor::doAtVud3Protocol(Connectable& component, Connectable* from) {
  setResult(static_cast<Vud3Protocol&>(component).onConnectionLost());
  passOn(component, from);
}

void Vud3ConnectionLostVisitor::doAtVud3PrintSession(Connectable& component, Connectable*) {
  setResult(static_cast<Vud3PrintSession&>(component).onConnectionLost());
}

void Vud3ConnectionLostVisitor::doAtVud3ScanSession(Connectable& component, Connectable* from) {
  setResult(static_cast<Vud3ScanSession&>(component).onConnectionLost());
  passOn(component, from);
}

void Vud3ConnectionOpener::doAtVud3HidSession(Connectable& component, Connectable*) {
  static_cast<Vud3HidSession&>(component).open(*this);
}

void Vud3ConnectionCloser::doAtVud3HidSession(Connectable& component, Connectable*) {
  static_cast<Vud3HidSession&>(component).close(*this);
}

// The adapter first: then nothing new is written that would have to be waited for.
void Vud3ConnectedVisitor::doAtVud3Protocol(Connectable& component, Connectable* from) {
  passOn(component, from);
  if (!connected_) static_cast<Vud3Protocol&>(component).stopWaiting();
}

void Vud3ConnectedVisitor::doAtVud3TcpAdapter(Connectable& component, Connectable*) {
  auto& adapter = static_cast<Vud3TcpAdapter&>(component);
  adapter.setConnected(connected_);
  lost_ = adapter.getLost();
}

void Vud3LastDataVisitor::doAtVud3Protocol(Connectable& component, Connectable* from) {
  silence_ = static_cast<Vud3Protocol&>(component).getSilence();
  passOn(component, from);
}

void Vud3LastDataVisitor::doAtVud3TcpAdapter(Connectable& component, Connectable*) {
  left_ = static_cast<Vud3TcpAdapter&>(component).endSending();
}

void Vud3ArrivalVisitor::doAtVud3TcpAdapter(Connectable& component, Connectable*) {
  setResult(static_cast<Vud3TcpAdapter&>(component).waitUntilArrived(patience_));
}

void Vud3CommandVisitor::doAtVud3Protocol(Connectable& component, Connectable*) {
  static_cast<Vud3Protocol&>(component).writeCommand(command_);
}

void Vud3JobOverVisitor::doAtVud3Protocol(Connectable& component, Connectable*) {
  static_cast<Vud3Protocol&>(component).forgetData();
}

void Vud3AddressVisitor::doAtVud3TcpAdapter(Connectable& component, Connectable*) {
  static_cast<Vud3TcpAdapter&>(component).setAddress(address_);
}

void Vud3ListenerTargetVisitor::doAtVud3UdpListener(Connectable& component, Connectable*) {
  static_cast<Vud3UdpListener&>(component).setTarget(target_);
}

void Vud3ReportSourceVisitor::doAtVud3Protocol(Connectable& component, Connectable* from) {
  static_cast<Vud3Protocol&>(component).setAnswering(isAsked_);
  passOn(component, from);
}

void Vud3ReportSourceVisitor::doAtVud3HidReportListener(Connectable& component, Connectable*) {
  static_cast<Vud3HidReportListener&>(component).setReportSource(source_);
}

void Vud3RegisterHostVisitor::doAtVud3Protocol(Connectable& component, Connectable*) {
  setResult(static_cast<Vud3Protocol&>(component).registerScanHost(host_));
}

void Vud3UnregisterHostVisitor::doAtVud3Protocol(Connectable& component, Connectable*) {
  setResult(static_cast<Vud3Protocol&>(component).unregisterScanHost(host_));
}

}  // namespace kiv
