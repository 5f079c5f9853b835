#include "transports/vud3/hcp/HcpVisitor.h"

#include "transports/vud3/hcp/HcpConfigurationSession.h"
#include "transports/vud3/hcp/HcpDiscoverer.h"
#include "transports/vud3/hcp/HcpDiscoveryProtocol.h"

namespace kiv {

void HcpDiscoveryVisitor::doAtHcpDiscoveryProtocol(Connectable& component, Connectable*) {
  setResult(static_cast<HcpDiscoveryProtocol&>(component).sendQuery());
}

void HcpConfigurationVisitor::doAtHcpConfigurationSession(Connectable& component, Connectable*) {
  setResult(static_cast<HcpConfigurationSession&>(component).configure(device_));
}

void HcpReplyVisitor::doAtHcpConfigurationSession(Connectable& component, Connectable*) {
  static_cast<HcpConfigurationSession&>(component).onReply(datagram_);
}

void HcpReplyVisitor::doAtHcpDiscoveryProtocol(Connectable& component, Connectable* from) {
  if (HcpDiscoveryProtocol::parseReply(datagram_, device_)) passOn(component, from);
}

void HcpReplyVisitor::doAtHcpDiscoverer(Connectable& component, Connectable*) {
  static_cast<HcpDiscoverer&>(component).addDevice(device_);
}

}  // namespace kiv
