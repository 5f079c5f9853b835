#pragma once
#include <memory>

#include "framework/libraries/BasicDll.h"

namespace kiv {

/// What the host's parts share, built in the order in which they need each other, and gone in the other one.
class HostLifetime {
public:
  HostLifetime();
  ~HostLifetime();
  HostLifetime(const HostLifetime&) = delete;
  HostLifetime& operator=(const HostLifetime&) = delete;

private:
  std::unique_ptr<BasicDll<>> network_;  // stays loaded for the plug-ins, which use it again and again
};

}  // namespace kiv
