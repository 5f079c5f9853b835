#pragma once
// What travels through the connections of the host-configuration protocol. They live for one question:
//
//     HcpDiscoverer          HcpConfigurationOwner
//       |  ^                   |  ^
//     HcpDiscoveryProtocol   HcpConfigurationSession
//       |  ^                   |  ^
//     HcpUdpAdapter          HcpUdpAdapter

#include "transports/common/VisitAs.h"
#include "transports/vud3/hcp/HcpDeviceRecord.h"

namespace kiv {

/// Passes all components.
class HcpVisitor : public Visitor {
public:
  virtual void doAtHcpConfigurationSession(Connectable& component, Connectable* from) {
    passOn(component, from);
  }
  virtual void doAtHcpDiscoveryProtocol(Connectable& component, Connectable* from) {
    passOn(component, from);
  }
  virtual void doAtHcpDiscoverer(Connectable& component, Connectable* from) { passOn(component, from); }
};

/// Goes down and asks a network who is there. The result tells whether the question was sent.
class HcpDiscoveryVisitor : public HcpVisitor {
public:
  explicit HcpDiscoveryVisitor(Connectable& owner) { setDevice(&owner); }
  void doAtHcpDiscoveryProtocol(Connectable& component, Connectable* from) override;
};

/// Goes down and gives a device its new configuration; the result is the device's answer.
class HcpConfigurationVisitor : public HcpVisitor {
public:
  HcpConfigurationVisitor(Connectable& owner, const HcpDeviceRecord& device) : device_(device) {
    setDevice(&owner);
  }
  void doAtHcpConfigurationSession(Connectable& component, Connectable* from) override;

private:
  const HcpDeviceRecord device_;
};

/// Comes up with a datagram: an answer to one of the two, or anything else.
class HcpReplyVisitor : public HcpVisitor {
public:
  HcpReplyVisitor(Connectable& sender, const Data& datagram, const UdpEndpoint& network)
      : datagram_(datagram) {
    setDevice(&sender);
    device_.network = network;
  }
  void doAtHcpConfigurationSession(Connectable& component, Connectable* from) override;
  void doAtHcpDiscoveryProtocol(Connectable& component, Connectable* from) override;
  void doAtHcpDiscoverer(Connectable& component, Connectable* from) override;

private:
  const Data& datagram_;
  HcpDeviceRecord device_;
};

}  // namespace kiv
