#pragma once
#include <map>
#include <optional>

#include "framework/base/Guarded.h"
#include "framework/threads/Mutex.h"
#include "transports/common/Reader.h"
#include "transports/common/SharedOwner.h"
#include "transports/ip/ElapsedTimer.h"
#include "transports/ip/SharedSearch.h"
#include "transports/vud3/hcp/HcpVisitor.h"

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
  /// The same for threads that look for a lost device again and again. However many they are, the network has ten
  /// seconds of peace after each search: until then they get what that has found. None while another search is under
  /// way, and the own one ends with the thread.
  std::vector<HcpDeviceRecord> getLatest(const std::string& remoteSubnets, ReaderRun& run);
  /// What the last search has found, when that was less than a minute ago.
  std::vector<HcpDeviceRecord> getJustFound();
  /// One that has answered, on the thread that hears it.
  void addDevice(const HcpDeviceRecord& device);

  struct EndTurn {
    void operator()(Mutex* lock) const { lock->release(); }
  };
  using Turn = std::unique_ptr<Mutex, EndTurn>;
  /// Nobody else searches as long as the result lives. Null when somebody still does after so long.
  Turn takeTurn(DWORD milliseconds = INFINITE) {
    return Turn(searchLock_.acquire(milliseconds) ? &searchLock_ : nullptr);
  }

private:
  HcpDiscoverer() = default;
  void search(const std::string& remoteSubnets, const SearchPause& pause);
  bool ask(const UdpEndpoint& network, const SearchPause& pause);

  Mutex searchLock_{false};
  std::map<DWORD, UdpEndpoint> networks_;    // by the address to ask; guarded by searchLock_
  std::optional<ElapsedTimer> sinceSearch_;  // likewise
  Guarded<std::vector<HcpDeviceRecord>> devices_;
};

}  // namespace kiv
