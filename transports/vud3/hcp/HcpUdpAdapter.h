#pragma once
#include "transports/ip/DatagramAdapter.h"
#include "transports/ip/UdpEndpoint.h"

namespace kiv {

/// Speaks to all devices of a network at once, and brings up what they answer in an HcpReplyVisitor. The
/// transport string says where the network is (IpAddress, its broadcast address, IpPort and IpMask) and which
/// port of this computer the answers come to (LocalIpPort, 0 for any): firewalls may know the one of the
/// setting "HcpPort".
class HcpUdpAdapter : public DatagramAdapter {
public:
  explicit HcpUdpAdapter(const std::string& transportString);
  static std::string makeTransportString(const UdpEndpoint& network);

  void doWrite(Data& data) override { socket().sendTo(data, {network_.address, network_.port}); }

protected:
  void bringUp(Connectable& above, Data& datagram, const SocketAddress& sender) override;

  const UdpEndpoint network_;
};

}  // namespace kiv
