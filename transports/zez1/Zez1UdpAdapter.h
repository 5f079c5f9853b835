#pragma once
#include "transports/ip/DatagramAdapter.h"
#include "transports/zez1/Zez1Visitor.h"

namespace kiv {

/// Sends datagrams to one printer, or to all of a network, and hears only that one printer. Raises what the network refuses.
class Zez1UdpAdapter : public DatagramAdapter {
public:
  explicit Zez1UdpAdapter(const SocketAddress& device)
      : DatagramAdapter(category::kZez1Transport), device_(device) {
    socket().setBroadcast(true);
    socket().bind({INADDR_ANY, 0});
    socket().connect(device_);
    localPort_ = socket().getLocalPort();
  }

  using DatagramAdapter::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&Zez1Visitor::doAtZez1UdpAdapter, *this, visitor); }
  void doWrite(Data& data) override { socket().send(data); }

  WORD getLocalPort() const { return localPort_; }
  /// The printer has moved. Called by one thread at a time.
  void setAddress(DWORD address) {
    if (address == device_.getAddress()) return;
    device_ = SocketAddress(address, device_.getPort());
    socket().connect(device_);
  }

private:
  SocketAddress device_;
  WORD localPort_;
};

}  // namespace kiv
