#pragma once
// What a thread can wait for. One lock guards all signal states of the process, and the thread that signals
// hands the object to the waiter it picks. So "the lowest index wins", "an automatic event ends one wait" and
// "set frees all who wait now, though reset follows at once" hold by construction.

#include <array>
#include <mutex>
#include <vector>

#include "platform/base/Object.h"

namespace platform {

class Deadline;
class Wait;

class Waitable : public Object {
public:
  /// A wait for this object alone: WAIT_OBJECT_0, WAIT_ABANDONED or WAIT_TIMEOUT.
  virtual DWORD wait(const Deadline& deadline);
  /// Other processes may have it open too; then it can only be waited for alone.
  virtual bool isNamed() const { return false; }

  // All with the wait lock held:

  /// Whether a wait of that thread would end now.
  virtual bool isSignalled(DWORD threadId) const = 0;
  /// Takes what such a wait takes: an automatic event, a mutex, one of a count. WAIT_OBJECT_0 or
  /// WAIT_ABANDONED.
  virtual DWORD take(DWORD threadId) = 0;

protected:
  /// To be called after each change that may end waits.
  void serveWaiters();

private:
  friend class Wait;
  friend size_t waitersOf(HANDLE object);
  std::vector<Wait*> waits_;  // of the threads that sleep until this object ends their wait, oldest first
};

/// Signalled once and for ever: the end of a thread or of a process.
class Latch : public Waitable {
public:
  bool isSignalled(DWORD) const override { return open_; }
  DWORD take(DWORD) override { return WAIT_OBJECT_0; }

protected:
  /// Without the wait lock.
  void open();

private:
  bool open_ = false;
};

/// Wakes those whose waits have ended when it is let go: woken before, they would run into it and sleep again.
class WaitLock {
public:
  void lock() { mutex_.lock(); }
  void unlock();
  /// For the thread that sleeps on this word.
  void wake(const void* word);

private:
  std::mutex mutex_;
  std::array<const void*, 8> words_{};
  size_t count_ = 0;
};
std::unique_lock<WaitLock> lockWaits();

/// The mutexes that a thread still owns become abandoned. Called as its last step, before its end is
/// signalled.
void abandonMutexes(DWORD threadId);

}  // namespace platform
