#pragma once
#include "framework/Guarded.h"
#include "transports/common/SharedOwner.h"
#include "transports/ip/TextMap.h"
#include "transports/ip/UdpEndpoint.h"
#include "transports/zez1/Zez1Visitor.h"

namespace kiv {

/// The property texts of printers, by makeZez1DeviceKey.
struct Zez1Devices {
  DeviceMap configured;
  DeviceMap unconfigured;
};

/// One search for printers: asks one network after the other, and gathers who answers until the end. Made for one use, in a
/// shared pointer.
class Zez1Search : public SharedOwner {
public:
  /// Takes a second for each network, and two more.
  Zez1Devices run(const std::map<DWORD, UdpEndpoint>& networks);

  using Connectable::accept;
  using SharedOwner::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&Zez1Visitor::doAtZez1Discoverer, *this, visitor); }
  /// A printer that has answered, on the thread of any connection. One that is found in two networks counts once, and better
  /// with an address than without.
  void accept(const std::string& properties);

private:
  Guarded<Zez1Devices> devices_;
};

}  // namespace kiv
