#pragma once
#include <string>
#include <vector>

#include "framework/base/SingleInstance.h"
#include "framework/devices/Observer.h"
#include "framework/threads/Event.h"
#include "transports/usb/search/UsbDiscoverer.h"

namespace kiv {

/// The transport's search for devices. It has the discoverers look, puts together what belongs to one physical
/// device, and gives each device that can be used to its observers, as a property text: to UsbDevices, and to
/// the system library while that searches.
class Usb1DiscovererManager : public Discoverer,
                              public Observer,
                              public SingleInstance<Usb1DiscovererManager> {
public:
  /// A discoverer's place among the others: the last member of its class, so that the discoverer is whole while
  /// it is there.
  class Place {
  public:
    explicit Place(UsbDiscoverer& discoverer) : discoverer_(discoverer) {
      getInstance().addDiscoverer(discoverer);
    }
    ~Place() { getInstance().removeDiscoverer(discoverer_); }
    Place(const Place&) = delete;

  private:
    UsbDiscoverer& discoverer_;
  };

  /// The discoverers are gone already.
  using SingleInstance::destroyInstance;

  ~Usb1DiscovererManager() override { detachFromAll(); }

  /// Looks for all devices, or for those of the family that the parameters' property "Device" names; other
  /// properties are for the discoverers. Answers 0, and 170 when a search is under way: it never waits for
  /// that, so any thread may ask, whatever it holds. A search from within an observer's update is refused,
  /// too.
  int doDiscover(const std::string& parameters) override;
  int doDiscoverSpecific(const std::string& parameters) override { return doDiscover(parameters); }
  /// There are none: the buffer stays as it is.
  int doGetDiscoveryDefaults(char* buffer, DWORD size, DWORD* needed) override;

  /// Keeps the first one of a name. Both wait while discoverers are looking.
  void addDiscoverer(UsbDiscoverer& discoverer);
  void removeDiscoverer(UsbDiscoverer& discoverer);

  using Observer::update;
  /// One interface, from a discoverer.
  void update(const std::string& properties) override;

private:
  friend SingleInstance;
  Usb1DiscovererManager() = default;
  void runDiscoverers(const std::string& parameters, const std::string& family);

  Event free_{false, true};  // no search is under way. A mutex would let its owner search within a search
  std::vector<std::string> found_;   // belongs to the search
  CriticalSection discoverersLock_;  // also held while they look, so that none of them goes meanwhile
  std::vector<UsbDiscoverer*> discoverers_;
};

}  // namespace kiv
