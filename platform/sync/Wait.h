#pragma once
#include <atomic>
#include <memory>
#include <span>

#include "platform/laws/Clock.h"
#include "platform/laws/Waitable.h"

namespace platform {

/// One thread's wait, on its own stack. The thread that signals ends it: takes the objects in the waiter's
/// name, then stores the result, and from that moment on the record belongs to the waiter alone again.
class Wait {
public:
  using Objects = std::span<const std::shared_ptr<Waitable>>;

  Wait(Objects objects, bool all);

  /// What WaitForMultipleObjects answers.
  DWORD run(const Deadline& deadline);

private:
  friend class Waitable;
  static constexpr DWORD kWaiting = ~DWORD{0} - 1;

  // With the wait lock held:
  DWORD take();
  bool end();
  void leaveObjects();

  const Objects objects_;
  const bool all_;
  const DWORD threadId_;
  std::atomic<uint32_t> result_ = kWaiting;
};

/// All waits that programs ask for sleep here until the word has another value or the deadline has passed:
/// the place where windows will show what was painted and serve messages.
void sleepWhile(std::atomic<uint32_t>& word, uint32_t value, const Deadline& deadline);

}  // namespace platform
