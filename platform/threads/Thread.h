#pragma once
#include <functional>

#include "platform/base/Inner.h"
#include "platform/threads/Execution.h"

namespace platform {

class Thread : public Execution {
public:
  /// Waits until the new thread has told it.
  DWORD id() const {
    id_.wait(0);
    return id_;
  }
  void setId(DWORD id) {
    id_ = id;
    id_.notify_all();
  }

  /// Whether its one handle is.
  bool isClosed() const { return isClosed_; }
  void closed() override { isClosed_ = true; }

private:
  std::atomic<DWORD> id_ = 0;
  std::atomic<bool> isClosed_ = false;
};

/// Ends the calling thread, which CreateThread must have started. As documented for such calls, the frames
/// between are left without destroying their objects.
///
/// `lastStep` runs below all of them, when no code of the thread's own is on the stack any more: it may
/// unload the module that the caller is part of. Then the thread's mutexes are abandoned and its handle is
/// signalled.
[[noreturn]] PLATFORM_INNER void endThread(DWORD code, std::function<void()> lastStep = nullptr);

}  // namespace platform
