#include "transports/ip/DeviceHandles.h"

#include <utility>

#include "framework/settings/Localize.h"
#include "framework/threads/MutexLock.h"
#include "protocols/properties/PersistenceStore.h"

namespace kiv {
namespace {

constexpr DWORD kCount = 0x800;

// What clients have set for one device must not become another's: documents would come out there.
void forgetRecords(DWORD handle) {
  for (const char* store : {"PrinterStore", "ScannerStore", "HidStore"}) {
    const int code = PersistenceStore::getInstance().deleteEntry(store, handle);
    if (code != ERROR_SUCCESS && code != ERROR_FILE_NOT_FOUND)
      throw Win32Exception("DeviceHandles: a record stays", code);
  }
}

}  // namespace

/// All that the registry has, read at once.
struct DeviceHandles::Table {
  Table(RegistryKey& key, DWORD first, const Found& own) {
    for (const auto& [device, handle] : own) ++users[handle];
    std::vector<std::string> devices;
    key.getValueNames(devices);
    for (const std::string& device : devices)
      if (DWORD handle; key.getValueType(device) == REG_DWORD && key.getValue(device, handle)) {
        entries.emplace_back(device, handle);
        ++users[handle];
      }
    // A deleted value leaves a gap, so their number is only where the search for free handles begins.
    for (size_t next = devices.size() + kCount; next > devices.size(); --next)
      if (const DWORD handle = first | (next & (kCount - 1)); !users.contains(handle)) free.push_back(handle);
  }

  std::vector<std::pair<std::string, DWORD>> entries;  // the last is the newest
  std::map<DWORD, int> users;                          // older versions gave some handles twice
  std::vector<DWORD> free;                             // the last is the next
};

DeviceHandles::DeviceHandles(const char* mutexName, std::string subKey, DWORD first,
                             std::function<bool(DWORD handle)> isOpen,
                             std::function<void(const Win32Exception& failure)> logFailure)
    : mutexName_(mutexName),
      subKey_(std::move(subKey)),
      first_(first),
      isOpen_(std::move(isOpen)),
      logFailure_(std::move(logFailure)) {}

DeviceHandles::Found DeviceHandles::get(const std::set<std::string>& devices) {
  Found found;
  try {
    const std::string path = Localize::getInstance().getKeyPath(kSharedKey) + subKey_;
    if (!registryKeyExists(path, HKEY_LOCAL_MACHINE)) RegistryKey::secured(path);
    RegistryKey key(path);
    const Found own = own_.get();
    std::vector<std::string> unknown;
    for (const std::string& device : devices) try {
        DWORD handle;
        if (auto entry = own.find(device); entry != own.end())
          found.insert(*entry);
        else if (!key.getValue(device, handle))
          unknown.push_back(device);
        else if (isOwn(handle))
          found.emplace(device, handle);
        else
          throw Win32Exception("the handle of another transport", ERROR_INVALID_DATA);
      } catch (const Win32Exception& failure) {
        logFailure_(failure);
      }
    if (!unknown.empty()) enter(key, unknown, devices, found);
  } catch (const Win32Exception& failure) {
    logFailure_(failure);
  }
  return found;
}

void DeviceHandles::enter(RegistryKey& key, const std::vector<std::string>& devices,
                          const std::set<std::string>& answered, Found& found) {
  constexpr DWORD kPatience = 5000;
  Mutex mutex(false, mutexName_, true);
  const MutexLock lock(mutex, kPatience);
  if (!lock.isLocked()) throw Win32Exception("somebody holds the handles", ERROR_TIMEOUT);

  Table table(key, first_, own_.get());
  const Found known(table.entries.begin(), table.entries.end());
  for (const std::string& device : devices) {
    if (auto entry = known.find(device); entry != known.end()) {
      found.insert(*entry);  // another process was faster
      continue;
    }
    if (table.free.empty() && !makeRoom(key, table, answered)) return;
    found.emplace(device, give(key, device, table.free));
  }
}

DWORD DeviceHandles::give(RegistryKey& key, const std::string& device, std::vector<DWORD>& free) {
  const DWORD next = free.back(), last = free.front();
  const int code = guard([&] { key.setValue(device, next); });
  if (code == ERROR_SUCCESS) {
    free.pop_back();
    return next;
  }
  if (code != ERROR_ACCESS_DENIED) throw Win32Exception("DeviceHandles: no new value", code);
  free.erase(free.begin());
  return own_.change([&](Found& own) { return own.emplace(device, last).first->second; });
}

/// Takes the handle of the newest device that is neither there nor in use.
bool DeviceHandles::makeRoom(RegistryKey& key, Table& table, const std::set<std::string>& answered) {
  while (!table.entries.empty()) {
    const auto [device, handle] = table.entries.back();
    table.entries.pop_back();
    if (answered.contains(device) || !isOwn(handle) || table.users[handle] > 1 || isOpen_(handle)) continue;
    forgetRecords(handle);
    key.deleteValue(device);
    table.free.push_back(handle);
    return true;
  }
  return false;
}

bool DeviceHandles::isOwn(DWORD handle) const {
  return (handle & ~(kCount - 1)) == first_;
}

}  // namespace kiv
