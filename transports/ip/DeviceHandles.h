#pragma once
#include "framework/threads/Mutex.h"

namespace kiv {

/// The handles of a network transport's devices: a value for each device in the registry, so that it has the
/// same handle in every process and for ever. Each transport has 2048 of them, from its first one on.
class DeviceHandles {
public:
  /// The mutex is that of all processes; the sub key is where all products of the brand look.
  DeviceHandles(const char* mutexName, std::string subKey, DWORD first);

  /// A device that is seen for the first time gets the next free handle. False when there is none left;
  /// raises a Win32Exception when the registry refuses something.
  bool get(const std::string& device, DWORD& handle);

private:
  Mutex lock_;
  const std::string subKey_;
  const DWORD first_;
};

}  // namespace kiv
