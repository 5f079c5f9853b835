/*
 * Runs one search at a time. The discoverers report interfaces through update(), which gathers
 * them in found_; correlation adds further texts, and what has a handle and passes its filter goes
 * to the observers. The event free_ reserves found_ for the running search, while discoverersLock_
 * guards the list of discoverers and is released before the observers are told.
 */
#include "transports/usb/search/Usb1DiscovererManager.h"

#include <algorithm>

#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/usb/search/Correlation.h"
#include "transports/usb/search/Usb1AuthorizationManager.h"

namespace kiv {

int Usb1DiscovererManager::doDiscover(const std::string& parameters) {
  TraceScope trace(category::kUsb1TransportDiscovery, [&] {
    return StringBuilder("Usb1DiscovererManager::doDiscover(parms=") << parameters << "): ";
  });
  // A successful wait takes the event until Finally sets it again, so a search started from an
  // observer's update gets ERROR_BUSY.
  if (!free_.wait(100)) {
    trace.log("Discovery already in progress.");
    return trace.result(ERROR_BUSY);
  }
  // Runs on an exception as well. found_ has to be empty before the event is set, for the next
  // search may start at once.
  struct Finally {
    Usb1DiscovererManager& manager;
    ~Finally() {
      manager.found_.clear();
      guard([&] { manager.free_.set(); });
    }
  } finally{*this};

  std::string family;
  getStringProperty(parameters, property::kDevice, family);
  runDiscoverers(parameters, family);
  // Appends the correlated texts behind the gathered ones; those without a handle are passed over
  // below.
  for (const std::string& properties : correlateDeviceAttributes(found_, family)) update(properties);
  for (const std::string& properties : found_) {
    UsbDevice device(properties);
    if (device.getHandle() == 0 || !Usb1AuthorizationManager::getInstance().doAuthorize(device)) continue;
    notify(properties);
    trace.log([&] { return StringBuilder(" Found: ") << properties; });
  }
  return ERROR_SUCCESS;
}

void Usb1DiscovererManager::runDiscoverers(const std::string& parameters, const std::string& family) {
  CriticalSectionLock hold(discoverersLock_);
  for (UsbDiscoverer* discoverer : discoverers_)
    if (family.empty() || discoverer->supportsDevice(family)) {
      // A discoverer that fails is logged, and the rest still get their turn.
      int code = guard([&] { return discoverer->doDiscover(parameters); });
      if (code != ERROR_SUCCESS)
        log(category::kUsb1TransportDiscovery, kLogError, [&] {
          return StringBuilder(discoverer->getName()) << "::doDiscover failed, rc=" << code << ".";
        });
    }
}

int Usb1DiscovererManager::doGetDiscoveryDefaults(char*, DWORD, DWORD*) {
  log(category::kUsb1TransportDiscovery, kLogDetail,
      "Usb1DiscovererManager::doGetDiscoveryDefaults: no op rc=QEN_ERROR_SUCCESS");
  return ERROR_SUCCESS;
}

void Usb1DiscovererManager::addDiscoverer(UsbDiscoverer& discoverer) {
  CriticalSectionLock hold(discoverersLock_);
  for (UsbDiscoverer* known : discoverers_)
    if (known->getName() == discoverer.getName()) return;
  discoverers_.push_back(&discoverer);
  attachTo(discoverer);
}

void Usb1DiscovererManager::removeDiscoverer(UsbDiscoverer& discoverer) {
  CriticalSectionLock hold(discoverersLock_);
  auto known = std::find(discoverers_.begin(), discoverers_.end(), &discoverer);
  // Also the way out for a discoverer that addDiscoverer() turned away because its name was taken;
  // it was never attached.
  if (known == discoverers_.end()) return;
  detachFrom(discoverer);
  discoverers_.erase(known);
}

void Usb1DiscovererManager::update(const std::string& properties) {
  log(category::kUsb1TransportDiscovery, kLogDetail,
      [&] { return StringBuilder("Usb1DiscovererManager::doUpdate: ") << properties << "."; });
  found_.push_back(properties);
}

}  // namespace kiv
