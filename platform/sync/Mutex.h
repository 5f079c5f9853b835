#pragma once
#include <list>

#include "platform/laws/Waitable.h"

namespace platform {

class Mutex : public Waitable {
public:
  ~Mutex() override;

  /// False when the thread does not own it.
  bool release(DWORD threadId);

  bool isSignalled(DWORD threadId) const override { return owner_ == 0 || owner_ == threadId; }
  DWORD take(DWORD threadId) override;

private:
  friend void abandonMutexes(DWORD threadId);
  using Place = std::list<Mutex*>;  // either empty, or this mutex in it

  void free();

  // All guarded by the wait lock:
  static Place& owned();
  DWORD owner_ = 0;
  DWORD depth_ = 0;
  bool abandoned_ = false;
  Place place_{this};  // moves into owned() and back, so that taking a mutex never needs memory
};

}  // namespace platform
