#pragma once
#include <concepts>

#include "framework/base/CriticalSection.h"
#include "framework/threads/Event.h"

namespace kiv {

/// What a thread and its owner share for the length of one run. The thread's side of it; the owner's is
/// Thread.
///
///               requestStop            giveUp
///     running -------------> stopping ---------> given up
///        |                      |                   |
///        +----------------------+-------------------+--> ended
///
/// A stopping thread has an owner who waits for it. One that is given up has none: what belonged to the owner
/// is gone, and the thread only finds its way out.
class ThreadRun {
public:
  /// To be asked after every read, sleep and search, before anything else is touched.
  bool isStopping() const { return stopping_; }
  /// Sleeps; answers false, at once, when the thread is asked to end.
  bool sleep(DWORD milliseconds);
  /// Set when the thread is asked to end, and never reset: for waits on several objects.
  HANDLE getStopEvent() const { return stop_.getHandle(); }

  /// Takes a step that uses what belongs to the owner; answers false, without the step, once the thread is
  /// given up. The owner does not leave in the middle of a step, so a step waits for nobody.
  template <std::invocable Step>
  bool whileOwned(Step step) {
    CriticalSectionLock lock(lock_);
    if (givenUp_) return false;
    step();
    return true;
  }

  /// To be called before the thread delivers into another module, named by any address in it, such as that of
  /// the receiver's typeid; with null when it is back. Should the thread be given up in between, that module
  /// too stays mapped until the thread has ended. Answers false when it is given up already: deliver nothing.
  ///
  /// A receiver that must be held for the delivery is taken in the same step, whileOwned, and let go before
  /// the thread is back.
  bool enterModule(const void* address);

private:
  friend class Thread;

  // Modules that a given-up thread keeps mapped, each with a reference of its own.
  struct Kept {
    HMODULE own = nullptr;      // the thread's code; can only be given back from outside of it
    HMODULE entered = nullptr;  // where it is delivering
  };

  void requestStop();
  /// False when the thread is to be waited for instead: its work is over, or its module is being unloaded.
  bool giveUp();
  /// The thread's last step here.
  Kept finish();

  Event stop_;
  std::atomic<bool> stopping_ = false;
  CriticalSection lock_;
  bool givenUp_ GUARDED_BY(lock_) = false;
  bool finished_ GUARDED_BY(lock_) = false;
  const void* entered_ GUARDED_BY(lock_) = nullptr;
  Kept kept_ GUARDED_BY(lock_);
};

}  // namespace kiv
