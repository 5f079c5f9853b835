#pragma once
#include "framework/threads/Mutex.h"

namespace kiv {

/// Holds a mutex for a scope, when it could be had within the time (0 counts as 1 ms).
class MutexLock {
public:
  MutexLock(Mutex& mutex, DWORD milliseconds);
  ~MutexLock();
  MutexLock(const MutexLock&) = delete;
  MutexLock& operator=(const MutexLock&) = delete;

  bool isLocked() const { return locked_; }
  /// Before the scope ends. Raises what Mutex::release raises; the destructor does not.
  void release();

private:
  Mutex& mutex_;
  bool locked_;
};

}  // namespace kiv
