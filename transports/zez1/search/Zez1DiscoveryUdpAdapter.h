#pragma once
#include "transports/ip/DatagramAdapter.h"
#include "transports/zez1/search/Zez1DiscoveryInfoVisitor.h"

namespace kiv {

/// Speaks to all devices of a network, and brings up what each says of itself.
class Zez1DiscoveryUdpAdapter : public DatagramAdapter {
public:
  explicit Zez1DiscoveryUdpAdapter(const UdpEndpoint& network)
      : DatagramAdapter(category::kZez1Transport), network_(network) {
    socket().setBroadcast(true);
    socket().bind({INADDR_ANY, 0});
  }

  void doWrite(Data& data) override { socket().sendTo(data, {network_.address, network_.port}); }

private:
  void bringUp(Connectable& above, Data& datagram, const SocketAddress&) override {
    Zez1DiscoveryInfoVisitor device(*this, datagram, network_);
    above.doAccept(device);
  }

  const UdpEndpoint network_;
};

}  // namespace kiv
