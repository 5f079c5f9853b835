#pragma once
#include <cstdint>
#include <vector>

#include "platform/base/Descriptor.h"

namespace platform {

/// As long as this lives, nothing reaches a process over the connections that it has now. What it sends arrives, but it
/// does not learn that: so it is for a moment when somebody pulls a cable.
class DeafConnections {
public:
  explicit DeafConnections(uint32_t process);
  ~DeafConnections();
  DeafConnections(const DeafConnections&) = delete;

private:
  std::vector<Descriptor> connections_;  // the process's own
};

}  // namespace platform
