#pragma once
#include <optional>

#include "framework/base/Guarded.h"
#include "framework/base/SingleInstance.h"
#include "transports/common/Reader.h"
#include "transports/ip/NetworkDiscoverer.h"
#include "transports/ip/SharedSearch.h"
#include "transports/vud3/connections/Vud3Visitor.h"
#include "transports/vud3/hcp/HcpDeviceRecord.h"

namespace kiv {

/// Tells its observers a property text for each function of each device: first those of devices with an
/// address of their network, each with the name of its port, then those of the others, which have none. Any
/// thread may search; searches wait for each other, and share what they find, but do not wait for what observers do.
class Vud3Discoverer : public Connectable, public NetworkDiscoverer, public SingleInstance<Vud3Discoverer> {
public:
  /// Where to search is in the settings; the parameters do not matter.
  int doDiscover(const std::string& parameters) override;
  /// Looks for the device with the Address of the property text. 87 when it has none.
  int doDiscoverSpecific(const std::string& properties) override;

  /// For a thread that has lost the device with the Address of the property text: the IP address that it has by now.
  /// Observers are not told. See HcpDiscoverer::getLatest.
  std::optional<DWORD> locate(const std::string& properties, ReaderRun& run) const;

  using Connectable::accept;
  using Connectable::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&Vud3Visitor::doAtVud3Discoverer, *this, visitor); }
  /// A device that has described itself on a "discovery" connection. The next search reports it.
  void accept(const std::string& properties);

private:
  friend SingleInstance;
  Vud3Discoverer();
  std::string getRemoteSubnets() const;
  FoundDevices search();
  FoundDevices askNetworks();
  void notifyObservers(const FoundDevices& devices);

  DeviceHandles handles_;  // by their hardware address and port: "0200001A2B3C_9100"
  SharedSearch<FoundDevices> searches_;
  Guarded<FoundDevices> accepted_;
};

}  // namespace kiv
