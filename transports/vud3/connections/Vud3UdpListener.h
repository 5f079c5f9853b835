#pragma once
#include "framework/base/Guarded.h"
#include "transports/common/VisitAs.h"
#include "transports/ip/DatagramAdapter.h"
#include "transports/vud3/connections/Vud3Visitor.h"

namespace kiv {

/// The socket for the reports of all panels. The property text says its port (LocalIpPort, 0 for any) and from which
/// port devices send (IpPort); datagrams from other ports are dropped. When somebody else has the port already, devices
/// can still be asked, and send their reports to where the question came from.
class Vud3UdpListener : public DatagramAdapter {
public:
  explicit Vud3UdpListener(const std::string& transportString);

  using DatagramAdapter::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&Vud3Visitor::doAtVud3UdpListener, *this, visitor); }
  /// To the target; but what is written while a datagram is brought up, on the same thread, goes to its sender.
  void doWrite(Data& data) override;
  void setTarget(const SocketAddress& target) { target_.set(target); }

private:
  void bringUp(Connectable& above, Data& datagram, const SocketAddress& sender) override;

  WORD devicePort_ = 0;
  Guarded<SocketAddress> target_;
  std::atomic<DWORD> reader_ = 0;  // the thread's id
  SocketAddress sender_;           // of the datagram in hand; the thread's own
};

}  // namespace kiv
