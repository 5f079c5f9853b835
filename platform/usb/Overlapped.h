#pragma once
// How a call that completes later tells its caller: through the OVERLAPPED record, whose Internal is 996
// until then and the call's code from then on, and through the record's event.

#include <memory>
#include <mutex>

#include "platform/sync/Event.h"

namespace platform {

/// Guards all calls on devices that have not completed, and their records. It is one for the process, since
/// GetOverlappedResult may only have the record left: the handle may be closed. Locked before the wait lock.
std::mutex& callsLock();

/// What remains to be told of a call. With callsLock held.
class Completion {
public:
  /// Marks the call as begun.
  Completion(OVERLAPPED& record, std::shared_ptr<Event> event);
  /// Does not touch the record any more when it returns.
  void tell(DWORD code, size_t bytes);

  const OVERLAPPED* record() const { return record_; }

private:
  OVERLAPPED* record_;
  std::shared_ptr<Event> event_;
};

/// The code of a call and its bytes; 996 when it has not completed and `wait` is false. Without the lock.
DWORD resultOf(const OVERLAPPED& record, DWORD& bytes, bool wait);

}  // namespace platform
