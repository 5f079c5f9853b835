#pragma once
#include <memory>
#include <optional>
#include <string>

#include "framework/base/CriticalSection.h"
#include "framework/threads/Event.h"
#include "framework/threads/Mutex.h"

namespace kiv {

/// A mutex that programs of all accounts share, so that any of them may keep it for good. This process waits for it up
/// to `patience` milliseconds, once, and does without from then on: it only looks whether it is free again, and for
/// `pause` milliseconds does not even think of waiting. Its own threads keep out of each other's way at all times.
class OpenMutex {
public:
  OpenMutex(const std::string& name, DWORD patience, DWORD pause = INFINITE);

private:
  friend class OpenLock;
  bool acquire(bool& gaveUp) NEEDS_LOCK(own_);
  bool waitForOthers() NEEDS_LOCK(own_);

  CriticalSection own_;
  Mutex mutex_;
  const DWORD patience_, pause_;
  std::optional<DWORD> gaveUpAt_ GUARDED_BY(own_);
  // Each module of the process has its own OpenMutex. Set when one of them has given up, it spares the others the wait.
  // Made at the first wait.
  std::unique_ptr<Event> hopeless_ GUARDED_BY(own_);
};

/// Holds it for a scope. Never take a second one inside.
class OpenLock {
public:
  explicit OpenLock(OpenMutex& mutex);
  ~OpenLock();
  OpenLock(const OpenLock&) = delete;
  OpenLock& operator=(const OpenLock&) = delete;

  /// Keeps out other processes, too.
  bool isLocked() const { return isLocked_; }
  /// The patience has just ended: worth a line in the log.
  bool hasGivenUp() const { return hasGivenUp_; }

private:
  OpenMutex& mutex_;
  CriticalSectionLock turn_;
  bool hasGivenUp_ = false;
  const bool isLocked_;
};

}  // namespace kiv
