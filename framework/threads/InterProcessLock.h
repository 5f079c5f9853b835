#pragma once
#include "framework/threads/Mutex.h"

namespace kiv {

/// Holds a named mutex for a scope, however long it takes to get it.
class InterProcessLock {
public:
  explicit InterProcessLock(Mutex& mutex);
  ~InterProcessLock();
  InterProcessLock(const InterProcessLock&) = delete;
  InterProcessLock& operator=(const InterProcessLock&) = delete;

private:
  Mutex& mutex_;
};

}  // namespace kiv
