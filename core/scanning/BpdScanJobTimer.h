#pragma once
#include "core/device/Task.h"
#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"

namespace kiv {

/// The watchdog of a scan: takes a step when the scanner gives no sign of life for too long. How long that is
/// depends on the last sign. Any thread may use it.
class BpdScanJobTimer : public Task {
public:
  enum Phase : DWORD { WARMING, SCAN_DATA, PAGE_START, PAGE_END, CANCELING, READ_ERROR };

  using Step = std::function<void()>;

  /// Does nothing while it runs. The step is taken on a thread of its own, once at most, and owns what it uses.
  void start(Step expire);
  /// A step that has begun goes on.
  void stop();
  /// The same for the scanner's last close; a step that takes long is left to itself.
  void finish();
  void setPhase(DWORD phase);
  /// Scales all times. With 0 a scan ends at once.
  void setMultiplier(DWORD multiplier) { multiplier_ = multiplier; }

private:
  /// A watchdog of its own for each job: an earlier one may still be on its way out.
  struct Watch {
    Event kick{false};
    std::atomic<bool> isOver = false;
    std::atomic<DWORD> phase = SCAN_DATA;
  };

  std::shared_ptr<Watch> getWatch();
  void run(Watch& watch, const Step& expire);
  /// The next time to wait after a sign of life.
  static DWORD takeTime(Watch& watch, bool& isLaterBlock);

  std::atomic<DWORD> multiplier_ = 1;
  CriticalSection lock_;
  std::shared_ptr<Watch> watch_ GUARDED_BY(lock_);
  std::unique_ptr<Thread> thread_;
};

}  // namespace kiv
