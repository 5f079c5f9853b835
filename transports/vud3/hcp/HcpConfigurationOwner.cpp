#include "transports/vud3/hcp/HcpConfigurationOwner.h"

#include "framework/devices/TransportNames.h"
#include "transports/common/OwnConnection.h"
#include "transports/vud3/hcp/HcpConnectionFactory.h"
#include "transports/vud3/hcp/HcpDiscoverer.h"

namespace kiv {

int HcpConfigurationOwner::configure(const HcpDeviceRecord& device) {
  UdpEndpoint network = device.network;
  network.port = HcpConfigurationSession::kPort;
  HcpConfigurationConnectionFactory factory;
  const auto noSearch = HcpDiscoverer::getInstance().takeTurn();  // they may have the same port
  int code = ERROR_GEN_FAILURE;
  guard([&] {
    OwnConnection connection(factory, *this, connection::kConfiguration,
                             HcpUdpAdapter::makeTransportString(network));
    HcpConfigurationVisitor request(*this, device);
    (*connection).doAccept(request);
    code = request.getResult();
  });
  return code;
}

}  // namespace kiv
