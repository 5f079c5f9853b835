#pragma once
#include <functional>
#include <string>

#include "framework/base/SingleInstance.h"
#include "framework/devices/Observer.h"

namespace kiv {

class Discoverer;

/// Has transports look for their devices, and stores a record for each one found: the only way by which
/// devices come into the device store. Any thread may search, several at once; transports that cannot do that
/// refuse the second search themselves.
class DiscoveryManager : public Observer, public SingleInstance<DiscoveryManager> {
public:
  /// Searches for all devices that the parameters describe, all when they are empty. Answers the transport's
  /// code; 0 for a transport that is not there.
  int discover(const std::string& transport, const std::string& parameters);
  /// Looks for the one device of that property text.
  int discoverSpecific(const std::string& properties);

  using Observer::update;
  /// A device that was found.
  void update(const std::string& properties) override;

private:
  friend SingleInstance;
  DiscoveryManager() = default;
  int search(const std::string& transport, const std::function<int(Discoverer&)>& look);
};

}  // namespace kiv
