#pragma once
#include <list>
#include <map>
#include <memory>

#include "framework/base/CriticalSection.h"
#include "framework/base/SingleInstance.h"
#include "framework/devices/Observer.h"
#include "transports/usb/search/UsbDevice.h"

namespace kiv {

/// The devices that searches have found, by their handles: whoever wants to open one learns its path, its pipes and
/// their sizes here, and nowhere else. The stored records say the same, but every account may write them.
/// Any thread may ask. A search is never run under a lock of the registry, and nobody waits for that of
/// another thread.
class UsbDevices : public Observer, public SingleInstance<UsbDevices> {
public:
  using Device = std::shared_ptr<const UsbDevice>;

  ~UsbDevices() override { detachFromAll(); }

  /// Searches when it does not know the device. Never null: a UsbNullDevice, with handle 0, when there is no
  /// such device. While another thread searches, it answers what was last known, which may be unplugged.
  Device get(DWORD handle);
  /// The same without ever searching, for those who hold a lock.
  Device find(DWORD handle);

  /// Before a search for a device that has been lost: only what the search finds counts then.
  void remove(DWORD handle);
  void emptyList();

  using Observer::update;
  /// A device that was found.
  void update(const std::string& properties) override;

private:
  friend SingleInstance;

  struct Delivery {
    Device device;
    unsigned number;
  };

  UsbDevices();
  Device findListed(DWORD handle) NEEDS_LOCK(lock_);
  /// After a search: null when the device was not delivered since that number.
  Device takeFound(DWORD handle, unsigned before);

  CriticalSection lock_;
  std::list<Device> devices_ GUARDED_BY(lock_);  // in the order in which they were found
  // The list is empty while somebody searches. Who asks then gets the last delivery of a device; of one that a search
  // has not found there is none.
  std::map<DWORD, Delivery> latest_ GUARDED_BY(lock_);
  unsigned deliveries_ GUARDED_BY(lock_) = 0;
};

}  // namespace kiv
