#pragma once
// The computer's one clock. Every tick, time-out and date goes through it, so a test can set it: a mapped
// page (run/clock) holds offset and speed for all processes. With that page, waits look at it every 5 ms;
// without, they cost nothing extra. ClockControl.h sets it.

#include <chrono>

#include "platform/base/Inner.h"
#include "platform/include/windef.h"

namespace platform {

/// Milliseconds since the computer started.
uint64_t clockMilliseconds();

/// The end of a wait of so many milliseconds of the computer's time; INFINITE never comes.
class PLATFORM_INNER Deadline {
public:
  explicit Deadline(DWORD milliseconds);

  bool passed() const;
  /// How long a thread may sleep in real time before it asks again.
  std::chrono::nanoseconds nextLook() const;

private:
  std::chrono::nanoseconds end_;  // on the computer's clock; max() never comes
};

}  // namespace platform
