#pragma once
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "framework/base/Exception.h"
#include "framework/base/Guarded.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {

/// The handles of a network transport's devices: a value for each device in the registry, so that it has the
/// same handle in every process and for ever. Each transport has 2048 of them, from its first one on.
///
/// Anybody on the network can pose as any number of new devices. When they have taken all handles, whoever came
/// last makes room: the printers that people print to were there before.
///
/// Only administrators write the values. In a process of another account a new device has its handle for as long as the
/// process runs; they come from the other end, which nobody else reaches soon.
class DeviceHandles {
public:
  using Found = std::map<std::string, DWORD>;

  /// The mutex is that of all processes; the sub key is where all products of the brand look. `isOpen` tells whether
  /// this process uses the device with that handle: without it no device loses its own. `logFailure` hears why a
  /// device, or all new ones, go without a handle.
  DeviceHandles(
      const char* mutexName, std::string subKey, DWORD first,
      std::function<bool(DWORD handle)> isOpen = [](DWORD) { return true; },
      std::function<void(const Win32Exception& failure)> logFailure = [](const Win32Exception&) {});

  /// The handles of all devices that have answered a search; those that can have none are missing. Only a device that
  /// is seen for the first time waits for the mutex, for five seconds: any account may hold that.
  Found get(const std::set<std::string>& devices);

private:
  struct Table;

  void enter(RegistryKey& key, const std::vector<std::string>& devices, const std::set<std::string>& answered,
             Found& found);
  DWORD give(RegistryKey& key, const std::string& device, std::vector<DWORD>& free);
  bool makeRoom(RegistryKey& key, Table& table, const std::set<std::string>& answered);
  bool isOwn(DWORD handle) const;

  const char* const mutexName_;
  const std::string subKey_;
  const DWORD first_;
  const std::function<bool(DWORD handle)> isOpen_;
  const std::function<void(const Win32Exception& failure)> logFailure_;
  Guarded<Found> own_;  // what this process could not write
};

}  // namespace kiv
