#pragma once
// How Desk asks the computer's processes about their windows; screen/Door.h answers there.

#include <functional>
#include <optional>
#include <vector>

#include "platform/gui/raster/Pixels.h"
#include "platform/gui/screen/Door.h"
#include "platform/gui/screen/Screen.h"
#include "platform/gui/screen/Seen.h"

namespace platform::doors {

/// Those of all processes that can be seen, without what lies in them. The ones in front come first.
std::vector<screen::Seen> windows();

struct Look {
  screen::State state = screen::State::kGone;
  uint64_t receiver = 0;  // of the message that its thread works on
  uint32_t message = 0;
  screen::Seen window;
};
Look look(uint64_t window);

/// Nothing while its thread works, or when it is not to be seen.
std::optional<raster::Picture> picture(uint64_t window);

/// In the process of that window.
void act(uint64_t window, const std::vector<screen::Input>& inputs);

/// Looks again whenever a thread with windows comes to rest. False when the condition does not hold within 30 seconds.
bool waitUntil(const std::function<bool()>& condition);

}  // namespace platform::doors
