#pragma once
#include "transports/common/VisitAs.h"
#include "transports/ip/DatagramAdapter.h"
#include "transports/vud3/connections/Vud3Visitor.h"

namespace kiv {

/// Asks one device in datagrams, and hears only that one. Raises what the network refuses.
class Vud3UdpAdapter : public DatagramAdapter {
public:
  explicit Vud3UdpAdapter(const SocketAddress& device)
      : DatagramAdapter(category::kVud3Transport, "Vud3UdpAdapter::receiver() terminating receive thread") {
    socket().setBroadcast(true);
    socket().bind({INADDR_ANY, 0});
    socket().connect(device);
  }

  using DatagramAdapter::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&Vud3Visitor::doAtVud3UdpAdapter, *this, visitor); }
  void doWrite(Data& data) override { socket().send(data); }
};

}  // namespace kiv
