/*
 * Keeps one shared object for each device handle and counts the references of its opens. An open
 * goes through acquire, which loads the device if needed; a close finds the object, closes it for
 * the client and then releases the reference. The last release leaves the entry just a weak
 * pointer, by which a later open gets the same device while a call still holds it.
 */
#include "core/handles/DeviceRegistry.h"

#include "core/device/DeviceRecords.h"
#include "core/handles/HidHandle.h"
#include "core/handles/PrinterHandle.h"
#include "core/handles/ScannerHandle.h"
#include "framework/base/Singleton.h"

namespace kiv {
namespace {

template <class Handle>
Singleton<DeviceRegistry<Handle>> instance;

}  // namespace

template <>
int Printers::load(DWORD handle) {
  return DeviceRecords::getInstance().loadPrinter(handle);
}
template <>
int Scanners::load(DWORD handle) {
  return DeviceRecords::getInstance().loadScanner(handle);
}
template <>
int Hids::load(DWORD handle) {
  return DeviceRecords::getInstance().loadHid(handle);
}

template <class Handle>
DeviceRegistry<Handle>& DeviceRegistry<Handle>::getInstance() {
  // The constructor is private, but a lambda written inside a member may call it.
  return instance<Handle>.get([] { return new DeviceRegistry; });
}

template <class Handle>
void DeviceRegistry<Handle>::destroyInstance() {
  instance<Handle>.destroy();
}

// The transports are gone by now, and a device that is still open would reach for them: better lost than
// that.
template <class Handle>
DeviceRegistry<Handle>::~DeviceRegistry() {
  // Nobody frees the new pointer, so the count never drops to zero and the device's destructor
  // does not run.
  for (auto& [handle, entry] : entries_)
    if (entry.object) new std::shared_ptr<Handle>(std::move(entry.object));
}

template <class Handle>
std::shared_ptr<Handle> DeviceRegistry<Handle>::find(DWORD handle) {
  CriticalSectionLock lock(lock_);
  auto found = entries_.find(handle);
  return found != entries_.end() && found->second.object ? found->second.object : none_;
}

template <class Handle>
DeviceRegistry<Handle>::Reference DeviceRegistry<Handle>::acquire(DWORD handle) {
  CriticalSectionLock lock(lock_);
  Entry& entry = entries_[handle];
  // A device whose last open is gone may still be held by a call. Loading it anew would make two
  // objects for one device.
  if (!entry.object) entry.object = entry.remaining.lock();
  // The load delivers the object through add, which takes the lock again on this thread. Its code
  // is not used: what counts is whether the object is there.
  if (!entry.object) guard([&] { return load(handle); });
  if (!entry.object) {
    // The lookup above has created the entry, so a failed load must take it out again.
    entries_.erase(handle);
    return {*this, handle, none_, false};
  }
  ++entry.references;
  return {*this, handle, entry.object, true};
}

template <class Handle>
int DeviceRegistry<Handle>::close(DWORD handle, LONG clientId) {
  bool hadOpen = false;
  std::shared_ptr<Handle> object = find(handle);
  // Runs without the registry's lock, since ending a job may take long and other handles must not
  // wait for it.
  int code = guard([&] { return object->close(clientId, hadOpen); });
  // Goes by the open and not by the code: when the device's close fails, the client's open is gone
  // all the same.
  if (hadOpen) release(handle);
  return code;
}

template <class Handle>
void DeviceRegistry<Handle>::release(DWORD handle) {
  // Locals go in reverse order, so this one has to be declared before the lock.
  std::shared_ptr<Handle> last;  // goes after the lock
  CriticalSectionLock lock(lock_);
  auto found = entries_.find(handle);
  if (found == entries_.end() || --found->second.references > 0) return;
  last = std::move(found->second.object);
  found->second.remaining = last;
}

template <class Handle>
bool DeviceRegistry<Handle>::contains(DWORD handle) {
  CriticalSectionLock lock(lock_);
  auto found = entries_.find(handle);
  // After the last release the entry stays with 0 references, so finding it is not enough.
  return found != entries_.end() && found->second.references > 0;
}

template <class Handle>
void DeviceRegistry<Handle>::add(DWORD handle, std::shared_ptr<Handle> object) {
  CriticalSectionLock lock(lock_);
  // Leaves the count alone: acquire adds its reference once the load is through.
  entries_[handle].object = std::move(object);
}

template <class Handle>
void DeviceRegistry<Handle>::remove(DWORD handle) {
  std::shared_ptr<Handle> removed;  // goes after the lock
  CriticalSectionLock lock(lock_);
  auto found = entries_.find(handle);
  if (found == entries_.end()) return;
  removed = std::move(found->second.object);
  entries_.erase(found);
}

template class DeviceRegistry<PrinterHandle>;
template class DeviceRegistry<ScannerHandle>;
template class DeviceRegistry<HidHandle>;

}  // namespace kiv
