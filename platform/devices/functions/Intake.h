#pragma once
#include "platform/devices/functions/Line.h"
#include "platform/devices/network/NetworkLoop.h"

namespace platform {

/// What a host has sent to a function as a stream, and the function has not taken yet. Used inside the loop.
struct Intake {
  std::string bytes;
  bool isHeld = false;  // the function takes nothing now

  /// Waits for the next piece that belongs together. Nothing when the limit has passed, or nobody sends while `isOpen`
  /// says no.
  std::optional<std::string> take(NetworkLoop::Inside& inside, size_t function,
                                  std::chrono::milliseconds limit, const std::function<bool()>& isOpen);
};

}  // namespace platform
