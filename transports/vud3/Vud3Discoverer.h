#pragma once
// The network transport VUD3, a plug-in of the system library. It stands on what all transports have in common and on what all
// programs on the network share; only the system library calls it, through the plug-in's exports.
//
//   Vud3Discoverer          a search: the HcpDiscoverer asks who is there; reports each function of each device
//   Vud3Configurer          gives a device another address
//   Vud3ConnectionManager   the connections to printers, scanners and panels, shared among their users
//   Vud3HidReportListener   the buttons of all devices, and what these know about this computer
//
// The first two ask with the host-configuration protocol (HcpVisitor.h).
//
// No thread holds a lock while it hands something up. One that reads waits for nobody; every other wait ends when the
// connection is closed. Locks are taken in this order: a session's turn, a protocol's request, and those that guard single
// values.

#include <optional>

#include "framework/base/Guarded.h"
#include "framework/base/SingleInstance.h"
#include "transports/common/Reader.h"
#include "transports/ip/NetworkDiscoverer.h"
#include "transports/vud3/HcpDeviceRecord.h"
#include "transports/vud3/Vud3Visitor.h"

namespace kiv {

/// Tells its observers a property text for each function of each device: first those of devices with an
/// address of their network, each with the name of its port, then those of the others, which have none. Any
/// thread may search; searches wait for each other, but not for what observers do.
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
  Vud3Discoverer() : NetworkDiscoverer("Vud3\\Settings\\") {}
  std::string getRemoteSubnets() const;
  FoundDevices search();
  void notifyObservers(const FoundDevices& devices);

  Guarded<FoundDevices> accepted_;
};

}  // namespace kiv
