#include "platform/sync/NamedEvent.h"

#include <climits>

#include "platform/sync/Wait.h"

namespace platform {

NamedEvent::NamedEvent(std::unique_ptr<NamedFile> file, bool manualReset, bool signalled)
    : NamedObject(std::move(file), manualReset, signalled) {
  if (!file_->isNew()) return;
  file_->page().setting = manualReset;
  file_->page().state = signalled;
}

// Whoever has looked at the event before this change, but does not sleep yet, finds another count and looks
// again. So those whom the kernel wakes here are just those who wait, and if the process is killed between
// two lines, the event was either set and reset, or not touched.
void NamedEvent::set() {
  Change change(*this);
  NamedPage& page = file_->page();
  ++page.futex;
  int freed = futexWake(&page.futex, page.setting ? INT_MAX : 1, Reach::kComputer);
  if (page.setting || freed == 0) page.state = 1;
}

void NamedEvent::reset() {
  Change change(*this);
  file_->page().state = 0;
}

DWORD NamedEvent::wait(const Deadline& deadline) {
  NamedPage& page = file_->page();
  const uint32_t atFirst = page.futex;
  for (;;) {
    uint32_t count;
    {
      Change change(*this);
      count = page.futex;
      if (page.state || (page.setting && count != atFirst)) {
        if (!page.setting) page.state = 0;
        return WAIT_OBJECT_0;
      }
    }
    if (deadline.passed()) return WAIT_TIMEOUT;
    if (rest(&page.futex, count, deadline, Reach::kComputer)) return WAIT_OBJECT_0;
  }
}

}  // namespace platform
