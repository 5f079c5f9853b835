#pragma once
// How tests set a computer's clock, running programs included. Exported for the test fixture alone.

#include <chrono>
#include <string>

#include "platform/base/Inner.h"

namespace platform {

/// Moves tick, time-outs and date of the computer in that folder, forth or back.
PLATFORM_INNER void jumpClock(const std::string& root, std::chrono::milliseconds by);

/// 1 is real time, 60 a minute in each second, 0 stops tick, time-outs and date.
///
/// A process takes up the setting only when there is one at its first look at the clock. So whoever makes a
/// computer for tests sets speed 1 before anything starts on it.
PLATFORM_INNER void setClockSpeed(const std::string& root, double speed);

}  // namespace platform
