#pragma once
#include "framework/base/CriticalSection.h"
#include "transports/common/Reader.h"

namespace kiv {

/// What lies below a session that outlives the absence of its device:
///
///     closed --- open ---> connected --- startRecovery ---> lost: the recovery closes what is below and opens it
///       ^                   |     ^                          |    again, on a thread of its own
///       +------ close ------+     +---------- done ----------+
///       +------ close ---------------------------------------+
///
/// All operations may be called on any thread.
class RecoverableLink {
public:
  /// Takes back one loss: closeLost, and then reopen until it answers 0 or the thread is to end. It may come back when
  /// the session is gone, so all else that it uses is its own, or used in a delivery.
  using Recovery = std::function<void(ReaderRun& run)>;
  /// Ends what the thread may be waiting for below the session.
  using Wake = std::function<void()>;

  RecoverableLink(Connectable& session, const LogCategory& category, Recovery recovery, Wake wake = {});

  int open();
  /// Ends a recovery first. Its device is left in peace after that, whatever is still reported about it.
  int close();
  /// Waits 5 s at most for the thread, and goes on without it.
  void stopRecovery();

  /// The device is lost. Whoever notices tells, as often as he does; a loss that is told while the recovery runs has it
  /// begin anew.
  void startRecovery();

  // For the recovery.

  void closeLost(ReaderRun& run);
  int reopen(ReaderRun& run);

private:
  int openBelow();
  int closeBelow();
  bool takeLoss(ReaderRun& run);

  Connectable& session_;
  const LogCategory& category_;
  const Recovery recovery_;
  const Wake wake_;
  CriticalSection turn_;  // held while the components below are opened or closed
  CriticalSection lock_;
  bool isOpen_ GUARDED_BY(lock_) = false;
  bool isLost_ GUARDED_BY(lock_) = false;
  bool isRecovering_ GUARDED_BY(lock_) = false;  // until the thread has found no loss any more
  std::unique_ptr<Reader> thread_ GUARDED_BY(lock_);
};

}  // namespace kiv
