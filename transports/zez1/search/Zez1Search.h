#pragma once
#include "framework/base/Guarded.h"
#include "transports/common/SharedOwner.h"
#include "transports/ip/NetworkDiscoverer.h"
#include "transports/ip/SharedSearch.h"
#include "transports/ip/UdpEndpoint.h"
#include "transports/zez1/connections/Zez1Visitor.h"

namespace kiv {

/// One search for printers: asks one network after the other, and gathers who answers until the end. Made for one use,
/// in a shared pointer.
class Zez1Search : public SharedOwner {
public:
  /// Takes a second for each network, and two more.
  FoundDevices run(const std::map<DWORD, UdpEndpoint>& networks, const SearchPause& pause);

  using Connectable::accept;
  using SharedOwner::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&Zez1Visitor::doAtZez1Discoverer, *this, visitor); }
  /// A printer that has answered, on the thread of any connection.
  void accept(const std::string& properties);

private:
  Guarded<FoundDevices> devices_;  // by makeZez1DeviceKey
};

}  // namespace kiv
