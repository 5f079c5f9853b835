/*
 * Finds the filter for a device or a pipe by name and passes on its answer. Filters come and go
 * through Usb1AuthorizationPlace, whose constructor and destructor add and remove them under each
 * of their names. One lock covers the map and the filters' work, so an update cannot run in the
 * middle of a decision.
 */
#include "transports/usb/search/Usb1AuthorizationManager.h"

#include "framework/log/Logger.h"
#include "transports/usb/search/Usb1CpdEndpointAuthorization.h"

namespace kiv {

// An unknown name gives false. The lock is held through doAuthorize(), because the map holds bare
// pointers and removeAuthorization() must wait until the filter is no longer in use.
template <class Object>
bool Usb1AuthorizationManager::ask(const std::string& name, const Object& object) {
  CriticalSectionLock hold(lock_);
  auto filter = filters_.find(name);
  return filter != filters_.end() && filter->second->doAuthorize(object);
}

bool Usb1AuthorizationManager::doAuthorize(const UsbDevice& device) {
  TraceScope trace(category::kUsb1TransportDiscovery, "Usb1AuthorizationManager::doAuthorize: ");
  bool accepted = ask(device.getDevice(), device);
  trace.setResult(boolToText(accepted));
  return accepted;
}

bool Usb1AuthorizationManager::doAuthorize(const UsbEndpoint& endpoint) {
  TraceScope trace(category::kUsb1TransportDiscovery, [&] {
    return StringBuilder("Usb1AuthorizationManager::doAuthorize: ") << endpoint.address;
  });
  // Pipes are not looked up by family: one fixed name leads to the filter asked about them.
  bool accepted = ask(Usb1CpdEndpointAuthorization::kName, endpoint);
  trace.setResult(boolToText(accepted));
  return accepted;
}

void Usb1AuthorizationManager::update(const std::string& configurationText) {
  TraceScope trace(category::kUsb1TransportDiscovery, "Usb1AuthorizationManager::update: ");
  CriticalSectionLock hold(lock_);
  for (auto& [name, filter] : filters_) filter->doUpdate(configurationText);
}

void Usb1AuthorizationManager::update() {
  TraceScope trace(category::kUsb1TransportDiscovery, "Usb1AuthorizationManager::update: ");
  CriticalSectionLock hold(lock_);
  for (auto& [name, filter] : filters_) filter->doUpdate();
}

void Usb1AuthorizationManager::addAuthorization(const std::string& name, Usb1Authorization& filter) {
  CriticalSectionLock hold(lock_);
  // emplace() leaves an existing entry alone. A second filter of that name does not move up when
  // the first one goes.
  filters_.emplace(name, &filter);
}

void Usb1AuthorizationManager::removeAuthorization(const std::string& name, const Usb1Authorization& filter) {
  CriticalSectionLock hold(lock_);
  auto found = filters_.find(name);
  // A filter that lost its name to an earlier one must not remove that one's entry, hence the
  // comparison of addresses.
  if (found != filters_.end() && found->second == &filter) filters_.erase(found);
}

Usb1AuthorizationPlace::Usb1AuthorizationPlace(Usb1Authorization& filter, std::vector<std::string> names)
    : filter_(filter), names_(std::move(names)) {
  for (const std::string& name : names_)
    Usb1AuthorizationManager::getInstance().addAuthorization(name, filter_);
}

Usb1AuthorizationPlace::~Usb1AuthorizationPlace() {
  for (const std::string& name : names_)
    Usb1AuthorizationManager::getInstance().removeAuthorization(name, filter_);
}

}  // namespace kiv
