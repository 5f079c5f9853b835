#pragma once
#include "transports/common/VisitAs.h"
#include "transports/ip/DatagramAdapter.h"
#include "transports/vud3/connections/Vud3AddressOwner.h"
#include "transports/vud3/connections/Vud3Visitor.h"

namespace kiv {

/// Asks one device in datagrams, and hears only that one. Raises what the network refuses, and 1227 when another device
/// has the address by now.
class Vud3UdpAdapter : public DatagramAdapter {
public:
  /// The hardware address is empty for any device.
  Vud3UdpAdapter(const SocketAddress& device, std::string hardwareAddress)
      : DatagramAdapter(category::kVud3Transport, "Vud3UdpAdapter::receiver() terminating receive thread"),
        device_(device),
        hardwareAddress_(std::move(hardwareAddress)) {
    socket().setBroadcast(true);
    socket().bind({INADDR_ANY, 0});
    socket().connect(device);
  }

  using DatagramAdapter::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&Vud3Visitor::doAtVud3UdpAdapter, *this, visitor); }
  void doWrite(Data& data) override {
    expectVud3Device(device_, hardwareAddress_);
    socket().send(data);
  }

private:
  const SocketAddress device_;
  const std::string hardwareAddress_;
};

}  // namespace kiv
