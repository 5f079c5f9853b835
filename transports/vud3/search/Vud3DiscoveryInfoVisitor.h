#pragma once
#include "transports/ip/UdpEndpoint.h"
#include "transports/vud3/connections/Vud3Visitor.h"

namespace kiv {

/// Comes up on a "discovery" connection with the datagram of a device that describes itself like a printer
/// that is asked for its cache. The protocol makes out what it says, and the discoverer gets it as a property
/// text.
class Vud3DiscoveryInfoVisitor : public Vud3Visitor {
public:
  /// Where the question went tells in which network the device is.
  Vud3DiscoveryInfoVisitor(Connectable& sender, const Data& datagram, const UdpEndpoint& network)
      : Vud3Visitor("Vud3DiscoveryInfoVisitor"), network_(network), message_(datagram) {
    setDevice(&sender);
  }
  void doAtVud3Protocol(Connectable& component, Connectable* from) override;
  void doAtVud3Discoverer(Connectable& component, Connectable* from) override;

private:
  const UdpEndpoint network_;
  Data message_;
  std::string properties_;
};

}  // namespace kiv
