#include "core/device/JobGate.h"

namespace kiv {

bool JobGate::shut() {
  for (const DWORD own = GetCurrentThreadId();;) {
    {
      CriticalSectionLock lock(lock_);
      if (isShut_) return false;
      // A client may start his job when he is told something from inside.
      if (std::ranges::all_of(inside_, [=](DWORD thread) { return thread == own; })) return isShut_ = true;
      left_.reset();
    }
    left_.wait(INFINITE);
  }
}

void JobGate::open() {
  CriticalSectionLock lock(lock_);
  isShut_ = false;
}

bool JobGate::add() {
  CriticalSectionLock lock(lock_);
  if (!isShut_) inside_.push_back(GetCurrentThreadId());
  return !isShut_;
}

void JobGate::remove() {
  CriticalSectionLock lock(lock_);
  inside_.erase(std::ranges::find(inside_, GetCurrentThreadId()));
  left_.set();
}

}  // namespace kiv
