#pragma once
#include <windows.h>

#include <string>

namespace kiv {

/// A line has one level; switches hold sets of them.
enum LogLevel : DWORD {
  kLogError = 1,   // written whenever the product is installed
  kLogTrace = 2,   // entry and exit of operations
  kLogEvent = 4,   // notable single events
  kLogDetail = 8,  // data and intermediate values
  kLogJob = 16,    // start and end of a client's scan job
};

/// A component's name in the log, and of its switch in the registry.
class LogCategory {
public:
  constexpr LogCategory(const char* name, DWORD defaultMask) : name_(name), defaultMask_(defaultMask) {}

  std::string getName() const { return name_; }
  DWORD getDefaultMask() const { return defaultMask_; }

private:
  const char* name_;
  DWORD defaultMask_;
};

}  // namespace kiv
