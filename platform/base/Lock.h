#pragma once
// A lock whose rules the compiler checks: clang refuses what is guarded and touched without it (-Wthread-safety, in the
// sanitizer builds); to g++ the rules are nothing.
//
//   struct Table {
//     Lock lock;
//     std::map<HWND, Window*> windows GUARDED_BY(lock);
//     void add(Window* window) NEEDS_LOCK(lock);  // called with it held
//   };
//   LockHold hold(table.lock);

#include <mutex>

#ifdef __clang__
#define LOCK_RULE(rule) __attribute__((rule))
#else
#define LOCK_RULE(rule)
#endif
#define GUARDED_BY(lock) LOCK_RULE(guarded_by(lock))
#define NEEDS_LOCK(...) LOCK_RULE(requires_capability(__VA_ARGS__))
/// For a step that only runs under the lock, which the compiler cannot see: a lambda that is called there.
#define KNOWS_LOCK(lock) LOCK_RULE(assert_capability(lock))

namespace platform {

class LOCK_RULE(capability("lock")) Lock {
public:
  void lock() LOCK_RULE(acquire_capability()) { mutex_.lock(); }
  void unlock() LOCK_RULE(release_capability()) { mutex_.unlock(); }
  void assertHeld() const KNOWS_LOCK(this) {}

private:
  std::mutex mutex_;
};

class LOCK_RULE(scoped_lockable) LockHold {
public:
  explicit LockHold(Lock& lock) LOCK_RULE(acquire_capability(lock)) : lock_(lock) { lock_.lock(); }
  ~LockHold() LOCK_RULE(release_capability()) { lock_.unlock(); }
  LockHold(const LockHold&) = delete;
  LockHold& operator=(const LockHold&) = delete;

private:
  Lock& lock_;
};

}  // namespace platform
