#include "transports/common/RecoverableLink.h"

#include <utility>

namespace kiv {

RecoverableLink::RecoverableLink(Connectable& session, const LogCategory& category, Recovery recovery,
                                 Wake wake)
    : session_(session), category_(category), recovery_(std::move(recovery)), wake_(std::move(wake)) {}

int RecoverableLink::openBelow() {
  CriticalSectionLock turn(turn_);
  return session_.getSide(1)->open();
}

// After a loss there is nobody below to leave, which is no failure.
int RecoverableLink::closeBelow() {
  CriticalSectionLock turn(turn_);
  return session_.getSide(1)->release();
}

int RecoverableLink::open() {
  auto setOpen = [this](bool isOpen) {
    CriticalSectionLock lock(lock_);
    isOpen_ = isOpen;
  };
  setOpen(true);  // the device may be lost before this returns
  const int code = openBelow();
  if (code != ERROR_SUCCESS) setOpen(false);
  return code;
}

int RecoverableLink::close() {
  stopRecovery();
  return closeBelow();
}

void RecoverableLink::stopRecovery() {
  constexpr DWORD kPatience = 5000, kStep = 100;
  std::unique_ptr<Reader> thread;
  {
    CriticalSectionLock lock(lock_);
    isOpen_ = isLost_ = isRecovering_ = false;
    thread = std::move(thread_);
  }
  if (!thread) return;
  thread->requestStop();
  DWORD left = kPatience;
  // It may just be about to open something, and be woken in vain: so it is woken again.
  for (; wake_ && left > 0 && !thread->join(0); left -= kStep) {
    wake_();
    if (thread->join(kStep)) break;
  }
  if (!thread->stop(left)) log(category_, kLogDetail, "RecoverableLink: the recovery is still busy");
}

void RecoverableLink::startRecovery() {
  CriticalSectionLock lock(lock_);
  if (!isOpen_) return;
  isLost_ = true;
  if (isRecovering_) return;
  thread_ = std::make_unique<Reader>(session_, category_, [this, recover = recovery_](ReaderRun& run) {
    while (takeLoss(run)) recover(run);
  });
  // Without a thread the client learns at least that the device is lost.
  isRecovering_ = guard([&thread = *thread_] { thread.start(); }) == ERROR_SUCCESS;
}

bool RecoverableLink::takeLoss(ReaderRun& run) {
  bool isLost = false;
  run.whileOwned([&] {
    CriticalSectionLock lock(lock_);
    isLost = isRecovering_ = std::exchange(isLost_, false);
  });
  return isLost;
}

// All that uses the session is a delivery: these keep it, also when nobody waits for the thread any more.

void RecoverableLink::closeLost(ReaderRun& run) {
  run.deliver([this](Connectable&) { closeBelow(); });
}

int RecoverableLink::reopen(ReaderRun& run) {
  int code = ERROR_NOT_READY;
  run.deliver([&](Connectable&) {
    code = openBelow();
    if (code != ERROR_SUCCESS || !run.isStopping()) return;
    closeBelow();  // whoever closed the session did not wait for this
    code = ERROR_CANCELLED;
  });
  return code;
}

}  // namespace kiv
