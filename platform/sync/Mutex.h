#pragma once
#include <list>

#include "platform/base/Waitable.h"
#include "platform/sync/ProcessLock.h"

namespace platform {

/// Belongs to a thread, which can take it again and again. A named one has two halves: a thread first gets it
/// within the process, then its process gets it among all others.
class Mutex : public Waitable {
public:
  /// The file of a named one, else null.
  explicit Mutex(std::unique_ptr<NamedFile> file);
  ~Mutex() override;

  /// False when the thread does not own it.
  bool release(DWORD threadId);

  DWORD wait(const Deadline& deadline) override;
  bool isNamed() const override { return processes_ != nullptr; }
  DWORD setOpenToEveryone(bool everyone) override {
    return processes_ ? processes_->file().setOpenToEveryone(everyone) : ERROR_SUCCESS;
  }
  bool isSignalled(DWORD threadId) const override { return owner_ == 0 || owner_ == threadId; }
  DWORD take(DWORD threadId) override;

private:
  friend void abandonMutexes(DWORD threadId);
  using Place = std::list<Mutex*>;  // either empty, or this mutex in it

  void free();

  const std::unique_ptr<ProcessLock> processes_;
  // All guarded by the wait lock:
  static Place& owned();
  DWORD owner_ = 0;
  DWORD depth_ = 0;
  bool abandoned_ = false;
  Place place_{this};  // moves into owned() and back, so that taking a mutex never needs memory
};

}  // namespace platform
