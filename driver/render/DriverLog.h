#pragma once
// The driver's own log, for those who look for a fault in a printed page: a line for what it is asked and what it does.
// It is off until HKLM\SOFTWARE\Quenlor, "DriverLog" names a level.

#include <windows.h>

#include <atomic>
#include <string>

#include "framework/base/StringBuilder.h"

namespace kiv {

enum DriverLogLevel : DWORD {
  kLogDriverFailures = 1,
  kLogDriverFlow = 16,    // documents, pages, bands and what the engine is asked
  kLogDriverCalls = 256,  // all that is drawn
};

class DriverLog {
public:
  static bool isOn(DWORD level) { return level <= threshold_.load(std::memory_order_relaxed); }
  /// Asks the registry again; done for every device.
  static void readThreshold();
  /// What cannot be written is lost.
  static void write(const std::string& text) noexcept;

private:
  static inline std::atomic<DWORD> threshold_ = 0;
};

/// driverLog(kLogDriverFailures, "HPEGATE:SendLine -- failed RC ", 47). The text is only put together when the line is
/// on.
template <class... Parts>
void driverLog(DWORD level, const Parts&... parts) {
  if (DriverLog::isOn(level)) DriverLog::write((StringBuilder() << ... << parts).str());
}

/// Logs the way through a function: "PAGE:DrvStartPage() -- entry" and "... -- exit".
class DriverLogScope {
public:
  explicit DriverLogScope(const char* name, DWORD level = kLogDriverFlow) : name_(name), level_(level) {
    write("entry");
  }
  ~DriverLogScope() { write("exit"); }
  DriverLogScope(const DriverLogScope&) = delete;

private:
  void write(const char* end) const {
    if (DriverLog::isOn(level_)) DriverLog::write(std::string(name_) + end);
  }

  const char* name_;
  DWORD level_;
};

}  // namespace kiv
