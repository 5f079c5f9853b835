#pragma once
#include <memory>
#include <string>
#include <vector>

#include "platform/include/winsplp.h"
#include "platform/spooler/Spooler.h"

namespace platform {

/// A monitor at work. Whoever uses it holds a reference, and with the last one it is shut down. Its library stays in
/// the process: threads of its own may still run.
class RunningMonitor {
public:
  /// Loads the library and starts the monitor, which may call the spooler meanwhile. Null with the last error.
  static std::shared_ptr<RunningMonitor> load(const std::string& name, const std::string& library);
  /// One that is part of the spooler: in the old form, and its commands.
  RunningMonitor(MONITOR& builtIn, const MONITOR2& commands);
  ~RunningMonitor();
  RunningMonitor(const RunningMonitor&) = delete;

  const MONITOR2& table() const { return *table_; }
  MONITOR2* tableForOthers() const { return table_; }
  /// Belongs to each call that the table has no other handle for.
  HANDLE handle() const { return handle_; }

  std::vector<PortRecord> ports() const;

private:
  RunningMonitor() = default;

  MONITOR2 adapted_{};  // of one in the old form
  MONITOR2* table_ = nullptr;
  HANDLE handle_ = nullptr;
  HKEY key_ = nullptr;
};

}  // namespace platform
