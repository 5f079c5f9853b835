#include "transports/zez1/search/Zez1Search.h"

#include "framework/devices/TransportNames.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/common/OwnConnection.h"
#include "transports/zez1/connections/Zez1ConnectionFactories.h"
#include "transports/zez1/connections/Zez1InternalVisitors.h"
#include "transports/zez1/search/Zez1Configurer.h"
#include "transports/zez1/search/Zez1DeviceText.h"

namespace kiv {

FoundDevices Zez1Search::run(const std::map<DWORD, UdpEndpoint>& networks, const SearchPause& pause) {
  constexpr DWORD kPause = 1000, kPatience = 2000;
  std::vector<std::unique_ptr<OwnConnection>> connections;
  for (const auto& [address, network] : networks) {
    std::string text;
    setLongProperty(text, property::kIpAddress, address);
    setLongProperty(text, property::kIpMask, network.mask);
    setLongProperty(text, property::kIpPort, network.port);
    connections.push_back(std::make_unique<OwnConnection>(Zez1ConnectionFactories::getInstance(), *this,
                                                          connection::kDiscovery, text));
    if (*connections.back()) {
      Zez1DiscoveryVisitor question(*this);
      (**connections.back()).doAccept(question);
    }
    if (!pause(kPause)) return {};
  }
  pause(kPatience);
  connections.clear();
  return devices_.get();
}

void Zez1Search::accept(const std::string& properties) {
  const Data mac = getZez1MacAddress(properties);
  DWORD port;
  if (mac.size() == 0 || getLongProperty(properties, property::kIpPort, port) != ERROR_SUCCESS) return;
  const std::string key = makeZez1DeviceKey(mac, port);
  const bool isConfigured = Zez1Configurer::isConfigured(properties);
  devices_.change([&](FoundDevices& devices) { devices.add(key, properties, isConfigured); });
}

}  // namespace kiv
