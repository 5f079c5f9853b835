#include "transports/ip/DeviceHandles.h"

#include <set>

#include "framework/settings/Localize.h"
#include "framework/settings/RegistryKey.h"
#include "framework/threads/InterProcessLock.h"

namespace kiv {
namespace {

constexpr DWORD kCount = 0x800;

}  // namespace

DeviceHandles::DeviceHandles(const char* mutexName, std::string subKey, DWORD first)
    : lock_(false, mutexName, true), subKey_(std::move(subKey)), first_(first) {}

// A deleted value leaves a gap, so the number of values is only where the search for a free handle begins.
bool DeviceHandles::get(const std::string& device, DWORD& handle) {
  InterProcessLock lock(lock_);
  RegistryKey key(Localize::getInstance().getKeyPath(kSharedKey) + subKey_, true);
  if (key.getValue(device, handle)) return true;

  std::vector<std::string> devices;
  key.getValueNames(devices);
  std::set<DWORD> taken;
  for (const std::string& other : devices)
    if (DWORD value; key.getValueType(other) == REG_DWORD && key.getValue(other, value)) taken.insert(value);
  for (size_t next = devices.size() + 1; next <= devices.size() + kCount; ++next) {
    handle = first_ | (next & (kCount - 1));
    if (taken.contains(handle)) continue;
    key.setValue(device, handle);
    return true;
  }
  return false;
}

}  // namespace kiv
