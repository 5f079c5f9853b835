#pragma once
#include <map>
#include <optional>

#include "framework/base/Guarded.h"
#include "framework/base/SingleInstance.h"
#include "framework/threads/Mutex.h"
#include "transports/common/Reader.h"
#include "transports/ip/ElapsedTimer.h"
#include "transports/ip/NetworkDiscoverer.h"
#include "transports/ip/SharedSearch.h"
#include "transports/zez1/search/Zez1Search.h"

namespace kiv {

/// Tells its observers the property text of each printer: first those with an address of their network, each with the
/// name of its port, then the others. Any thread may search; searches wait for each other, and share what they find,
/// but do not wait for what observers do.
class Zez1Discoverer : public NetworkDiscoverer, public SingleInstance<Zez1Discoverer> {
public:
  /// Where to search is in the settings; the parameters do not matter. Printers without an address get one, if the
  /// settings want that: then it takes half a minute for each.
  int doDiscover(const std::string& parameters) override;
  /// Looks for the printer with the MacAddress of the property text; without one, for all whose text contains this one.
  int doDiscoverSpecific(const std::string& properties) override;

  /// For threads that look for a lost printer again and again: the IP address that the one with the MacAddress of the
  /// property text has by now. However many they are, the network has ten seconds of peace after each search: until
  /// then they get what that has found. Nothing while another one of them searches, and the own search ends with the
  /// thread. Observers are not told.
  std::optional<DWORD> locate(const std::string& properties, ReaderRun& run);

private:
  friend SingleInstance;
  Zez1Discoverer();
  FoundDevices search();
  FoundDevices askNetworks();
  std::map<DWORD, UdpEndpoint> getNetworks();
  void configure(FoundDevices& devices);
  void notifyObservers(const FoundDevices& devices);

  DeviceHandles handles_;  // by makeZez1DeviceKey
  SharedSearch<FoundDevices> searches_;
  // By their broadcast address; one that was searched once is searched always.
  Guarded<std::map<DWORD, UdpEndpoint>> networks_;
  Guarded<DeviceMap> unconfigured_;  // by the latest search, until one of those who share it looks after them

  Mutex pursuit_{false};
  FoundDevices pursued_;                      // by the latest search for lost printers; guarded by pursuit_
  std::optional<ElapsedTimer> sincePursuit_;  // likewise
};

}  // namespace kiv
