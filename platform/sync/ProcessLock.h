#pragma once
#include <memory>

#include "platform/base/Clock.h"
#include "platform/sync/NamedFile.h"

namespace platform {

/// A named mutex as processes see it: one of them owns it. Which of its threads does is up to the Mutex in
/// front of it.
///
/// The kernel's lock on the file decides. The page adds what the lock cannot tell: `state` is the owning
/// thread while there is one, so whoever gets the lock and finds a thread there knows that it was abandoned;
/// `futex` is 1 when somebody may be asleep.
class ProcessLock {
public:
  explicit ProcessLock(std::unique_ptr<NamedFile> file) : file_(std::move(file)) {}

  /// WAIT_OBJECT_0, WAIT_ABANDONED or WAIT_TIMEOUT.
  DWORD take(const Deadline& deadline);
  void release();
  /// Its thread has ended without a release.
  void abandon();

  NamedFile& file() { return *file_; }

private:
  std::unique_ptr<NamedFile> file_;
};

}  // namespace platform
