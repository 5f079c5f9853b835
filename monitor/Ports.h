#pragma once
#include <vector>

#include "framework/base/CriticalSection.h"
#include "monitor/PortInformation.h"

namespace kiv {

/// All ports, by the handle that the spooler has for them: the device's own, or one that was made up for a port of
/// another monitor. Whoever uses a port shares it, so it stays for as long as it is used.
class Ports {
public:
  using Port = std::shared_ptr<PortInformation>;

  static Ports& getInstance();

  /// Also one that is removed, for the document that still runs on it. Null when there is none.
  Port find(DWORD handle) const;
  /// Makes it when there is none, or takes it back when it was removed.
  Port record(DWORD handle);
  /// At once, or with its last document.
  void remove(DWORD handle);
  /// Takes a finished document from its port.
  void removeJob(DWORD handle, DWORD spoolerJobId);
  /// Those that are not removed, by ascending handle.
  std::vector<std::pair<DWORD, Port>> getAll() const;
  /// A handle that no device has, and no port.
  DWORD generateHandle();
  void clear();

private:
  static constexpr DWORD kFirstGenerated = 0x10000000;

  mutable CriticalSection lock_;  // guards what follows; nobody is called under it
  std::map<DWORD, Port> ports_ GUARDED_BY(lock_);
  DWORD lastGenerated_ GUARDED_BY(lock_) = kFirstGenerated - 1;
};

}  // namespace kiv
