#include "transports/vud3/hcp/HcpUdpAdapter.h"

#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/vud3/hcp/HcpVisitor.h"

namespace kiv {
namespace {

DWORD readLong(const std::string& properties, const char* descriptor) {
  DWORD value = 0;
  getLongProperty(properties, descriptor, value);
  return value;
}

}  // namespace

std::string HcpUdpAdapter::makeTransportString(const UdpEndpoint& network) {
  DWORD localPort = 0;
  LocalizedSettings().getLong("Vud3\\Settings\\", "HcpPort", localPort, kProductKey);
  std::string text;
  setLongProperty(text, property::kIpAddress, network.address);
  setLongProperty(text, property::kIpMask, network.mask);
  setLongProperty(text, property::kIpPort, network.port);
  setLongProperty(text, property::kLocalIpPort, localPort);
  return text;
}

HcpUdpAdapter::HcpUdpAdapter(const std::string& transportString)
    : DatagramAdapter(category::kVud3Transport),
      network_{readLong(transportString, property::kIpAddress), readLong(transportString, property::kIpMask),
               static_cast<WORD>(readLong(transportString, property::kIpPort))} {
  socket().setBroadcast(true);
  socket().bind({INADDR_ANY, static_cast<WORD>(readLong(transportString, property::kLocalIpPort))});
}

void HcpUdpAdapter::bringUp(Connectable& above, Data& datagram, const SocketAddress&) {
  HcpReplyVisitor reply(*this, datagram, network_);
  above.doAccept(reply);
}

}  // namespace kiv
