#pragma once
#include <map>
#include <memory>

#include "framework/base/CriticalSection.h"

namespace kiv {

class PrinterHandle;
class ScannerHandle;
class HidHandle;

/// The devices of one kind that are in use, by device handle: Printers, Scanners and Hids.
///
///   auto printer = Printers::getInstance().acquire(handle);        an open: the device is loaded from its
///   int code = printer->open(clientId);                            record when nobody else has it
///   if (code == ERROR_SUCCESS) printer.keep();
///
///   return Printers::getInstance().find(handle)->endJob(clientId); a call on an open device
///
///   return Printers::getInstance().close(handle, clientId);        takes the open's reference back
///
/// What find and acquire answer keeps the device for as long as it lives, so another client's last close does
/// no harm to a call that is still under way. The last holder deletes the device.
template <class Handle>
class DeviceRegistry {
public:
  /// Also an open's reference, or that of a call which does not need an open. Given back at the end of the
  /// scope, unless an open keeps it.
  class Reference {
  public:
    Reference(DeviceRegistry& registry, DWORD handle, std::shared_ptr<Handle> object, bool isCounted)
        : registry_(registry), handle_(handle), object_(std::move(object)), isCounted_(isCounted) {}
    ~Reference() {
      if (isCounted_) registry_.release(handle_);
    }
    Reference(const Reference&) = delete;
    Reference& operator=(const Reference&) = delete;

    Handle* operator->() const { return object_.get(); }
    /// Leaves the reference to the open; its close gives it back.
    void keep() { isCounted_ = false; }

  private:
    DeviceRegistry& registry_;
    const DWORD handle_;
    const std::shared_ptr<Handle> object_;
    bool isCounted_;
  };

  static DeviceRegistry& getInstance();
  /// All devices have to be closed.
  static void destroyInstance();
  ~DeviceRegistry();

  // Never null: where there is nothing, they answer a handle object without a device.

  std::shared_ptr<Handle> find(DWORD handle);
  Reference acquire(DWORD handle);

  /// A client's close: see DeviceHandle::close.
  int close(DWORD handle, LONG clientId);
  /// Gives back a reference that was kept.
  void release(DWORD handle);

  /// Whether anybody has the device open, or is opening it: then its record must stay.
  bool contains(DWORD handle);

  // For the records' load.
  void add(DWORD handle, std::shared_ptr<Handle> object);
  void remove(DWORD handle);

private:
  struct Entry {
    int references = 0;
    std::shared_ptr<Handle> object;   // null without references
    std::weak_ptr<Handle> remaining;  // a call may still use it: the next open has to get the same device
  };

  DeviceRegistry() = default;
  static int load(DWORD handle);

  const std::shared_ptr<Handle> none_ = std::make_shared<Handle>(nullptr);
  CriticalSection lock_;
  std::map<DWORD, Entry> entries_ GUARDED_BY(lock_);
};

using Printers = DeviceRegistry<PrinterHandle>;
using Scanners = DeviceRegistry<ScannerHandle>;
using Hids = DeviceRegistry<HidHandle>;

}  // namespace kiv
