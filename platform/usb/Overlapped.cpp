#include "platform/usb/Overlapped.h"

#include <climits>

#include "platform/base/Immortal.h"
#include "platform/sync/Futex.h"
#include "platform/sync/Wait.h"

namespace platform {

std::mutex& callsLock() {
  struct CallsLock : std::mutex {};
  return immortal<CallsLock>();
}

Completion::Completion(OVERLAPPED& record, std::shared_ptr<Event> event)
    : record_(&record), event_(std::move(event)) {
  record_->Internal = ERROR_IO_INCOMPLETE;
  record_->InternalHigh = 0;
  if (event_) event_->reset();
}

void Completion::tell(DWORD code, size_t bytes) {
  record_->InternalHigh = bytes;
  record_->Internal = code;
  if (event_) event_->set();
  futexWake(&record_->Internal, INT_MAX);
}

DWORD resultOf(const OVERLAPPED& record, DWORD& bytes, bool wait) {
  const Deadline never(INFINITE);
  for (;; rest(&record.Internal, ERROR_IO_INCOMPLETE, never)) {
    std::scoped_lock lock(callsLock());
    if (record.Internal == ERROR_IO_INCOMPLETE && wait) continue;
    bytes = static_cast<DWORD>(record.InternalHigh);
    return static_cast<DWORD>(record.Internal);
  }
}

}  // namespace platform

BOOL WINAPI GetOverlappedResult(HANDLE, LPOVERLAPPED overlapped, LPDWORD bytes, BOOL wait) {
  DWORD code = platform::resultOf(*overlapped, *bytes, wait);
  return code == ERROR_SUCCESS ? TRUE : platform::fail(code);
}
