#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "platform/programs/spoolsv/RunningMonitor.h"

namespace platform {

/// The monitors that the registry names, and "Local Port". No lock is held while any of them is called.
class MonitorList {
public:
  using Monitor = std::shared_ptr<RunningMonitor>;
  struct Entry : MonitorRecord {  // 21 is the code while it starts
    Monitor monitor;
  };

  /// `changed` is called when a monitor is ready or gone.
  explicit MonitorList(std::function<void()> changed);

  /// Starts those in the registry, each on a thread of its own: one that takes long is in nobody's way.
  void loadAll();
  /// Loads a new one and records it; answers a code.
  DWORD add(const std::string& name, const std::string& library);
  DWORD remove(const std::string& name);

  std::vector<Entry> all();
  /// Without a monitor while it does not work; then `code` says why. 3000 when there is none of that name.
  Entry find(const std::string& name);
  const Monitor& localPort() const { return localPort_; }

  std::vector<PortRecord> ports();
  /// The monitor that lists the port; null when none does.
  Monitor ownerOf(const std::string& port);

private:
  DWORD start(const std::string& name, const std::string& library);

  const std::function<void()> changed_;
  const Monitor localPort_;
  std::mutex mutex_;  // guards entries_
  std::vector<Entry> entries_;
};

}  // namespace platform
