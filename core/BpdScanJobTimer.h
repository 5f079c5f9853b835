#pragma once
#include "core/Task.h"
#include "framework/Event.h"
#include "framework/Thread.h"

namespace kiv {

class BpdScanner;

/// The watchdog of a scan: calls BpdScanner::scanJobTimeout when the scanner gives no sign of life for too
/// long. How long that is depends on the last sign. Any thread may use it; nobody waits in it, but in finish.
class BpdScanJobTimer : public Task {
public:
  enum Phase : DWORD { WARMING, SCAN_DATA, PAGE_START, PAGE_END, CANCELING, READ_ERROR };

  explicit BpdScanJobTimer(BpdScanner& scanner) : scanner_(scanner) {}

  /// Does nothing while it runs.
  void start(LONG clientId);
  void stop();
  /// For the scanner's last close. A watchdog that sits in a client's callback is left to itself.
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
  void run(Watch& watch, LONG clientId);
  /// The next time to wait after a sign of life.
  static DWORD takeTime(Watch& watch, bool& isLaterBlock);

  BpdScanner& scanner_;
  std::atomic<DWORD> multiplier_ = 1;
  CriticalSection lock_;  // guards what follows
  std::shared_ptr<Watch> watch_;
  std::unique_ptr<Thread> thread_;
};

}  // namespace kiv
