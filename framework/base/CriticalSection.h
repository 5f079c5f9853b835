#pragma once
#include <windows.h>

#include <atomic>

// What a lock guards is told to clang, which refuses to touch it without (-Wthread-safety, in the sanitizer builds); to
// g++ these words are nothing.
#ifdef __clang__
#define LOCK_RULE(rule) __attribute__((rule))
#else
#define LOCK_RULE(rule)
#endif
#define GUARDED_BY(lock) LOCK_RULE(guarded_by(lock))
#define NEEDS_LOCK(...) LOCK_RULE(requires_capability(__VA_ARGS__))
/// For a step that only runs under the lock, which the compiler cannot see: a lambda that is called there.
#define KNOWS_LOCK(lock) LOCK_RULE(assert_capability(lock))

namespace kiv {

/// The lock of every in-process structure. The owning thread may enter again.
class LOCK_RULE(capability("lock")) CriticalSection {
public:
  CriticalSection() { InitializeCriticalSection(&section_); }
  ~CriticalSection() { DeleteCriticalSection(&section_); }
  CriticalSection(const CriticalSection&) = delete;
  CriticalSection& operator=(const CriticalSection&) = delete;

  void enter() LOCK_RULE(acquire_capability()) {
    EnterCriticalSection(&section_);
    ++depth_;
  }
  void leave() LOCK_RULE(release_capability()) {
    --depth_;
    LeaveCriticalSection(&section_);
  }
  void assertHeld() const KNOWS_LOCK(this) {}

private:
  CRITICAL_SECTION section_;
  std::atomic<int> depth_ = 0;  // entries minus leaves, over all threads; for the debugger
};

class LOCK_RULE(scoped_lockable) CriticalSectionLock {
public:
  explicit CriticalSectionLock(CriticalSection& section) LOCK_RULE(acquire_capability(section))
      : section_(section) {
    section_.enter();
  }
  ~CriticalSectionLock() LOCK_RULE(release_capability()) { section_.leave(); }
  CriticalSectionLock(const CriticalSectionLock&) = delete;
  CriticalSectionLock& operator=(const CriticalSectionLock&) = delete;

private:
  CriticalSection& section_;
};

}  // namespace kiv
