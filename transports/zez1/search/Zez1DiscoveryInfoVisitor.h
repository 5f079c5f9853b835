#pragma once
#include "transports/ip/UdpEndpoint.h"
#include "transports/zez1/connections/Zez1Frame.h"
#include "transports/zez1/connections/Zez1Visitor.h"

namespace kiv {

/// Comes up on a "discovery" connection with a datagram. When that is from a printer that tells its cache, too, the
/// search gets it as a property text.
class Zez1DiscoveryInfoVisitor : public Zez1Visitor {
public:
  /// Where the question went tells in which network the printer is.
  Zez1DiscoveryInfoVisitor(Connectable& sender, const Data& datagram, const UdpEndpoint& network)
      : Zez1Visitor("Zez1DiscoveryInfoVisitor", sender),
        status_(readZez1Status(datagram)),
        network_(network) {}
  void doAtZez1Protocol(Connectable& component, Connectable* from) override;
  void doAtZez1Discoverer(Connectable& component, Connectable* from) override;

private:
  std::string describe() const;

  const std::optional<Zez1Status> status_;
  const UdpEndpoint network_;
};

}  // namespace kiv
