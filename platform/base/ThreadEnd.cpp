#include "platform/base/ThreadEnd.h"

#include <cstdlib>
#include <iterator>

namespace platform {

using Step = void (*)(DWORD);

// Filled while the library is loaded, by one thread.
static Step steps[8];
static size_t count = 0;

AtThreadEnd::AtThreadEnd(Step step) {
  if (count == std::size(steps)) std::abort();
  steps[count++] = step;
}

void threadEnds(DWORD threadId) {
  for (size_t i = 0; i < count; ++i) steps[i](threadId);
}

}  // namespace platform
