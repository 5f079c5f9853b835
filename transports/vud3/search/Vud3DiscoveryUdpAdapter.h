#pragma once
#include "transports/vud3/hcp/HcpUdpAdapter.h"
#include "transports/vud3/search/Vud3DiscoveryInfoVisitor.h"

namespace kiv {

/// Speaks to all devices of a network, too, and brings up how they describe themselves.
class Vud3DiscoveryUdpAdapter : public HcpUdpAdapter {
public:
  using HcpUdpAdapter::HcpUdpAdapter;

private:
  void bringUp(Connectable& above, Data& datagram, const SocketAddress&) override {
    Vud3DiscoveryInfoVisitor device(*this, datagram, network_);
    above.doAccept(device);
  }
};

}  // namespace kiv
