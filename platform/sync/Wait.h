#pragma once
// Waits, and with them this room: events, mutexes, critical sections, objects shared by name. It builds on
// the laws alone, and the rest of the layer meets it through Waitable.h.
//
// Locks, outermost first:
//   the names that this process has open
//   the folder run/obj: one process at a time opens a named object
//   the wait lock, or a named event's own
//   the lock on a named object's file; nobody waits for a mutex's while holding any other

#include <atomic>
#include <span>

#include "platform/base/Clock.h"
#include "platform/base/Inner.h"
#include "platform/base/Waitable.h"
#include "platform/sync/Futex.h"

namespace platform {

/// One thread's wait, on its own stack. The thread that signals ends it: takes the objects in the waiter's
/// name, then stores the result, and from that moment on the record belongs to the waiter alone again.
class Wait {
public:
  using Objects = std::span<Waitable* const>;

  Wait(Objects objects, bool all);

  /// What WaitForMultipleObjects answers. An exception could leave the record in an object's list: then it
  /// is better to end.
  DWORD run(const Deadline& deadline) noexcept;

private:
  friend class Waitable;
  static constexpr DWORD kWaiting = ~DWORD{0} - 1;

  // With the wait lock held:
  DWORD take();
  bool end();
  void leaveObjects();

  const Objects objects_;
  const bool all_;
  const DWORD threadId_;
  std::atomic<uint32_t> result_ = kWaiting;
};

/// The object behind a handle, for a wait that has others too. Null with the last error set when it is none such.
std::shared_ptr<Waitable> findOneOfSeveral(HANDLE handle);

/// How many threads of this process sleep until the object ends their wait: tests go on when they do. What a
/// named object keeps waiting does not count.
PLATFORM_INNER size_t waitersOf(HANDLE object);

/// Sleeps while the word has that value, until the deadline needs a look, or as long as said: like futexWait.
///
/// Every wait that programs ask for sleeps here. So this is where windows show what was painted. It serves no message:
/// a plain wait that ran window procedures would run them in the middle of other code.
bool rest(const void* word, uint32_t value, const Deadline& deadline, Reach reach = Reach::kProcess,
          std::chrono::nanoseconds longest = std::chrono::nanoseconds::max());
/// What each thread does before it sleeps in rest(), with no lock held. For windows, once there are any.
void beforeRest(void (*step)());

}  // namespace platform
