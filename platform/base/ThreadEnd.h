#pragma once
#include "platform/include/windef.h"

namespace platform {

/// What an area keeps for a thread goes with it: the step is called on each thread that ends, whoever has started it,
/// before its end is signalled and its mutexes are abandoned. For the static objects of areas.
struct AtThreadEnd {
  explicit AtThreadEnd(void (*step)(DWORD threadId));
};

/// Calls the steps. A thread may end twice for them: at its start routine's end, and really.
void threadEnds(DWORD threadId);

}  // namespace platform
