/*
 * Runs a thread per job that waits for kicks and takes the step when none comes in time. setPhase
 * stores the latest sign and kicks; run then asks takeTime how long to wait for the next one. Each
 * thread holds its own Watch, so a stopped one does not disturb the watchdog started after it.
 */
#include "core/scanning/BpdScanJobTimer.h"

#include <utility>

namespace kiv {

void BpdScanJobTimer::start(Step expire) {
  std::unique_ptr<Thread> earlier;
  {
    CriticalSectionLock lock(lock_);
    if (watch_ && !watch_->isOver) return;
    auto watch = std::make_shared<Watch>();
    auto thread = std::make_unique<Thread>([this, watch, expire = std::move(expire)](ThreadRun&) {
      run(*watch, expire);
      return DWORD{ERROR_SUCCESS};
    });
    thread->launch();
    watch_ = watch;
    earlier = std::exchange(thread_, std::move(thread));
  }
  if (earlier) earlier->stop(0);
}

void BpdScanJobTimer::stop() {
  if (auto watch = getWatch()) {
    watch->isOver = true;
    watch->kick.set();
  }
}

void BpdScanJobTimer::finish() {
  stop();
  std::unique_ptr<Thread> thread;
  {
    CriticalSectionLock lock(lock_);
    thread = std::move(thread_);
  }
  if (thread) thread->stop(100);
}

void BpdScanJobTimer::setPhase(DWORD phase) {
  auto watch = getWatch();
  if (!watch) return;
  // A read that fails again and again is no sign of life.
  if (watch->phase.exchange(phase) != READ_ERROR || phase != READ_ERROR) watch->kick.set();
}

std::shared_ptr<BpdScanJobTimer::Watch> BpdScanJobTimer::getWatch() {
  CriticalSectionLock lock(lock_);
  return watch_;
}

void BpdScanJobTimer::run(Watch& watch, const Step& expire) {
  bool isLaterBlock = false;
  DWORD time = 25000;
  while (watch.kick.wait(time * multiplier_) && !watch.isOver) time = takeTime(watch, isLaterBlock);
  // Whoever sets isOver first wins: after stop the step is not taken, and once the step has begun
  // stop changes nothing.
  if (!watch.isOver.exchange(true)) expire();
}

DWORD BpdScanJobTimer::takeTime(Watch& watch, bool& isLaterBlock) {
  DWORD phase = watch.phase;
  // READ_ERROR stays in place, so that setPhase can tell a repeated one from the first.
  if (phase == READ_ERROR) return 6000;
  DWORD seen = phase;
  watch.phase.compare_exchange_strong(seen, SCAN_DATA);  // unless there is a newer sign
  switch (phase) {
    case WARMING:
      return 90000;
    case CANCELING:
      return 10000;
    case PAGE_START:
      isLaterBlock = false;
      return 6000;
    case PAGE_END:
      isLaterBlock = false;
      return 15000;
    default:
      // The first block of data allows 15 s and later ones 6 s, until a page starts or ends.
      return std::exchange(isLaterBlock, true) ? 6000 : 15000;
  }
}

}  // namespace kiv
