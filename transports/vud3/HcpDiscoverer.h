#pragma once
#include <map>

#include "framework/Guarded.h"
#include "transports/common/SharedOwner.h"
#include "transports/vud3/HcpVisitor.h"

namespace kiv {

/// Finds all devices of this transport: asks one network after the other, and listens to each for two
/// seconds. The networks that were ever searched stay known and are asked again; only so a device in a remote
/// one is found when its configuration is to be changed.
class HcpDiscoverer : public SharedOwner {
public:
  static HcpDiscoverer& getInstance();
  static void destroyInstance();

  using SharedOwner::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&HcpVisitor::doAtHcpDiscoverer, *this, visitor); }

  /// Searches the own networks and the remote ones (see Networks.h), and answers what was found, 1000 devices
  /// at most. One search waits for the other. Raises the last failure when no network could be asked.
  std::vector<HcpDeviceRecord> discover(const std::string& remoteSubnets);
  /// One that has answered, on the thread that hears it.
  void addDevice(const HcpDeviceRecord& device);

  /// Held as long as a search lasts.
  CriticalSection& getSearchLock() { return searchLock_; }

private:
  HcpDiscoverer() = default;
  void ask(const UdpEndpoint& network);

  CriticalSection searchLock_;
  std::map<DWORD, UdpEndpoint> networks_;  // by the address to ask; guarded by searchLock_
  Guarded<std::vector<HcpDeviceRecord>> devices_;
};

}  // namespace kiv
