#include "transports/zez1/connections/Zez1InternalVisitors.h"

#include "protocols/bytes/ByteWriter.h"
#include "transports/zez1/connections/Zez1NpaProtocol.h"
#include "transports/zez1/connections/Zez1Protocol.h"
#include "transports/zez1/connections/Zez1Session.h"
#include "transports/zez1/connections/Zez1UdpAdapter.h"

namespace kiv {

void Zez1ConnectionLostVisitor::doAtZez1Session(Connectable& component, Connectable*) {
  static_cast<Zez1Session&>(component).startSessionRecovery();
}

void Zez1StopWaitingVisitor::doAtZez1Protocol(Connectable& component, Connectable*) {
  static_cast<Zez1Protocol&>(component).stopWaiting();
}

void Zez1CommandVisitor::doAtZez1Protocol(Connectable& component, Connectable*) {
  static_cast<Zez1Protocol&>(component).writeCommand(command_);
}

void Zez1AnsweredVisitor::doAtZez1Protocol(Connectable& component, Connectable*) {
  static_cast<Zez1Protocol&>(component).noteAnswer();
}

void Zez1LocalPortVisitor::doAtZez1UdpAdapter(Connectable& component, Connectable*) {
  setPort(static_cast<Zez1UdpAdapter&>(component).getLocalPort());
}

void Zez1AddressVisitor::doAtZez1UdpAdapter(Connectable& component, Connectable*) {
  static_cast<Zez1UdpAdapter&>(component).setAddress(address_);
}

void Zez1GiveUpVisitor::doAtZez1Protocol(Connectable& component, Connectable*) {
  static_cast<Zez1Protocol&>(component).giveUp();
}

void Zez1OrphanVisitor::doAtZez1UdpAdapter(Connectable& component, Connectable*) {
  static_cast<Zez1UdpAdapter&>(component).sendAs(owner_, makeZez1Frame(kZez1Close));
}

void Zez1DiscoveryVisitor::doAtZez1Protocol(Connectable& component, Connectable*) {
  setResult(static_cast<Zez1Protocol&>(component).sendDiscovery());
}

void Zez1ConfigurationVisitor::doAtZez1Protocol(Connectable& component, Connectable*) {
  setResult(static_cast<Zez1Protocol&>(component).sendConfiguration(macAddress_, address_, nickname_));
}

void Zez1NpaAddressVisitor::doAtZez1NpaProtocol(Connectable& component, Connectable*) {
  ByteWriter packet;
  packet.byte(0xA5).big32(0x000E50E0).big32(0x81000100).big32(0x01050504).big32(address_);
  Data sent = packet.data();
  component.doWrite(sent);
  setResult(sent.getStatus());
}

}  // namespace kiv
