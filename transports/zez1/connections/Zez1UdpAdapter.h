#pragma once
#include "framework/base/Guarded.h"
#include "transports/ip/DatagramAdapter.h"
#include "transports/zez1/connections/Zez1Visitor.h"

namespace kiv {

/// Sends datagrams to one printer, or to all of a network, and hears only that one printer. Raises what the network
/// refuses.
class Zez1UdpAdapter : public DatagramAdapter {
public:
  explicit Zez1UdpAdapter(const SocketAddress& device)
      : DatagramAdapter(category::kZez1Transport, "Zez1UdpAdapter::receiver() terminating receive thread"),
        device_(device) {
    socket().setBroadcast(true);
    socket().bind({INADDR_ANY, 0});
    socket().connect(device);
    localPort_ = socket().getLocalPort();
  }

  using DatagramAdapter::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&Zez1Visitor::doAtZez1UdpAdapter, *this, visitor); }
  void doWrite(Data& data) override { socket().send(data); }

  WORD getLocalPort() const { return localPort_; }
  /// The printer has moved. Called by one thread at a time.
  void setAddress(DWORD address) {
    const SocketAddress before = device_.get(), now(address, before.getPort());
    if (address == before.getAddress()) return;
    device_.set(now);
    socket().connect(now);
  }
  /// Sends a datagram in the name of a socket of this computer that is gone. Nothing happens when it is still there.
  void sendAs(const SocketAddress& gone, Data datagram) {
    guard([&] {
      UdpSocket heir;
      heir.bind(gone);
      heir.sendTo(datagram, device_.get());
    });
  }

private:
  Guarded<SocketAddress> device_;
  WORD localPort_;
};

}  // namespace kiv
