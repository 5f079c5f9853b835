#pragma once
#include "transports/common/VisitAs.h"
#include "transports/ip/DatagramAdapter.h"
#include "transports/vud3/Vud3Visitor.h"

namespace kiv {

/// Asks one device in datagrams, and hears only that one. Raises what the network refuses.
class Vud3UdpAdapter : public DatagramAdapter {
public:
  explicit Vud3UdpAdapter(const SocketAddress& device) : DatagramAdapter(category::kVud3Transport) {
    socket().setBroadcast(true);
    socket().bind({INADDR_ANY, 0});
    socket().connect(device);
  }
  ~Vud3UdpAdapter() override {
    stopReading();
    log(category::kVud3Transport, kLogDetail, "Vud3UdpAdapter::receiver() terminating receive thread");
  }

  using DatagramAdapter::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&Vud3Visitor::doAtVud3UdpAdapter, *this, visitor); }
  void doWrite(Data& data) override { socket().send(data); }
};

}  // namespace kiv
