#include "platform/sync/ProcessLock.h"

#include "platform/include/winbase.h"
#include "platform/sync/Futex.h"
#include "platform/sync/Wait.h"

namespace platform {

using namespace std::chrono_literals;

DWORD ProcessLock::take(const Deadline& deadline) {
  NamedFile& file = *file_;
  while (!file.tryLock()) {
    // Only a release after this wakes us, so there must be one more try before we sleep.
    if (file.page().futex.exchange(1) == 0) continue;
    if (deadline.passed()) return WAIT_TIMEOUT;
    // The kernel gives a killed owner's lock back in silence: ask again after 20 ms at most.
    rest(&file.page().futex, 1, deadline, Reach::kComputer, 20ms);
  }
  return file.page().state.exchange(GetCurrentThreadId()) ? WAIT_ABANDONED : WAIT_OBJECT_0;
}

void ProcessLock::release() {
  file_->page().state = 0;
  abandon();
}

void ProcessLock::abandon() {
  file_->unlock();
  if (file_->page().futex.exchange(0)) futexWake(&file_->page().futex, 1, Reach::kComputer);
}

}  // namespace platform
