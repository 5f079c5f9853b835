#include "core/device/DiscoveryManager.h"

#include "core/device/DeviceFactories.h"
#include "core/device/Transports.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {

int DiscoveryManager::discover(const std::string& transport, const std::string& parameters) {
  TraceScope trace(category::kServer, "DiscoveryManager::discover()");
  return search(transport, [&](Discoverer& discoverer) { return discoverer.doDiscover(parameters); });
}

int DiscoveryManager::discoverSpecific(const std::string& properties) {
  TraceScope trace(category::kServer, "DiscoveryManager::discoverSpecific()");
  std::string transport;
  if (int code = getStringProperty(properties, property::kTransport, transport)) return code;
  return search(transport, [&](Discoverer& discoverer) { return discoverer.doDiscoverSpecific(properties); });
}

int DiscoveryManager::search(const std::string& transport, const std::function<int(Discoverer&)>& look) {
  Discoverer& discoverer = Transports::getInstance().getDiscoverer(transport);
  attachTo(discoverer);
  // This observer outlives every delivery: there is nobody to wait for.
  auto detach = [this](Discoverer* from) { detachFrom(*from); };
  std::unique_ptr<Discoverer, decltype(detach)> attached(&discoverer, detach);
  return look(discoverer);
}

void DiscoveryManager::update(const std::string& properties) {
  log(category::kServer, kLogDetail, [&] { return StringBuilder("Discovered device: ") << properties; });
  if (auto device = DeviceFactories::getInstance().makeDevice(properties)) device->update();
}

}  // namespace kiv
