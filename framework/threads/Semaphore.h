#pragma once
#include <atomic>
#include <string>

#include "framework/base/Handle.h"

namespace kiv {

/// Counts what threads may take. Every operation raises a Win32Exception when the system refuses it.
class Semaphore {
public:
  /// A named one is shared with other processes, by all users when `everyone` is set.
  Semaphore(LONG initialCount, LONG maximumCount, const std::string& name = "", bool everyone = false);

  /// Takes one; false when the time is over.
  bool acquire(DWORD milliseconds);
  /// Fails when that would be more than the maximum.
  void release(LONG count = 1, LONG* previous = nullptr);
  /// About how many there are; for the debugger.
  int getCount() const { return count_; }

private:
  Handle handle_;
  std::atomic<int> count_;
};

}  // namespace kiv
