#pragma once
#include <windows.h>

#include <atomic>

namespace kiv {

/// The lock of every in-process structure. The owning thread may enter again.
class CriticalSection {
public:
  CriticalSection() { InitializeCriticalSection(&section_); }
  ~CriticalSection() { DeleteCriticalSection(&section_); }
  CriticalSection(const CriticalSection&) = delete;
  CriticalSection& operator=(const CriticalSection&) = delete;

  void enter() {
    EnterCriticalSection(&section_);
    ++depth_;
  }
  void leave() {
    --depth_;
    LeaveCriticalSection(&section_);
  }

private:
  CRITICAL_SECTION section_;
  std::atomic<int> depth_ = 0;  // entries minus leaves, over all threads; for the debugger
};

class CriticalSectionLock {
public:
  explicit CriticalSectionLock(CriticalSection& section) : section_(section) { section_.enter(); }
  ~CriticalSectionLock() { section_.leave(); }
  CriticalSectionLock(const CriticalSectionLock&) = delete;
  CriticalSectionLock& operator=(const CriticalSectionLock&) = delete;

private:
  CriticalSection& section_;
};

}  // namespace kiv
