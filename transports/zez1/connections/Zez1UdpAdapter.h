#pragma once
#include "framework/base/Guarded.h"
#include "transports/ip/DatagramAdapter.h"
#include "transports/zez1/connections/Zez1Visitor.h"

namespace kiv {

/// Sends datagrams to one printer, or to all of a network, and hears only that one printer.
///
/// The socket is not connected. When the printer moves it stays as it is: the printer knows its host by the port, and
/// the thread is waiting there. So what strangers send arrives, too, and needs room beside the printer's answers.
class Zez1UdpAdapter : public DatagramAdapter {
public:
  explicit Zez1UdpAdapter(const SocketAddress& device)
      : DatagramAdapter(category::kZez1Transport, "Zez1UdpAdapter::receiver() terminating receive thread"),
        device_(device) {
    constexpr int kRoom = 1 << 20;
    socket().setBroadcast(true);
    socket().setRoom(kRoom);
    socket().bind({INADDR_ANY, 0});
    localPort_ = socket().getLocalPort();
  }

  using DatagramAdapter::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&Zez1Visitor::doAtZez1UdpAdapter, *this, visitor); }
  void doWrite(Data& data) override { socket().sendTo(data, device_.get()); }

  WORD getLocalPort() const { return localPort_; }
  /// The printer has moved.
  void setAddress(DWORD address) {
    device_.change([=](SocketAddress& device) { device = {address, device.getPort()}; });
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
  void bringUp(Connectable& above, Data& datagram, const SocketAddress& sender) override {
    if (sender == device_.get()) DatagramAdapter::bringUp(above, datagram, sender);
  }

  Guarded<SocketAddress> device_;
  WORD localPort_;
};

}  // namespace kiv
