#pragma once
#include "framework/base/SingleInstance.h"
#include "transports/common/StackFactory.h"

namespace kiv {

/// Makes the connections of this transport:
///
///   "bidi", "print"    Zez1Session, Zez1NpaProtocol, Zez1Protocol, Zez1UdpAdapter
///   "cache"            Zez1Protocol, Zez1UdpAdapter
///   "discovery"        Zez1Protocol, Zez1DiscoveryUdpAdapter, for a whole network
///   "configuration"    Zez1ConfigurationSession
class Zez1ConnectionFactories : public StackFactory, public SingleInstance<Zez1ConnectionFactories> {
public:
  /// Null when there is no such connection, when the device has no address yet, or when the network refuses something.
  Connectable* doMake(Connectable* owner, const std::string& connectionName,
                      const std::string& transportString) override;
  void doUnmake(Connectable* connection) override;

private:
  friend SingleInstance;
  Zez1ConnectionFactories() = default;
};

}  // namespace kiv
