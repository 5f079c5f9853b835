#pragma once
#include <map>

#include "api/Callbacks.h"
#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"
#include "monitor/Ports.h"

namespace kiv {

/// Keeps a document in the spooler's queue until the printer says that its last page is out. The printer's report may
/// come before the spooler is told that the document was sent, and it may never come: then a time limit of the
/// product's decides.
///
///   start of a job      isEnabled, registerFor: the printer will report
///   end of a document   queue; then noteEnded, or forget when it was not delivered
///   report              noteReport, on the client's callback thread. It must not call the system, which waits there
///                       for the client to take it
///
/// A document is marked as printed once, when it has ended and the report or the limit has come: by its own last step
/// or by the thread of this object.
class TrueEndOfJob {
public:
  struct Waiting;

  static TrueEndOfJob& getInstance();

  /// Whether the device is asked to report the ends of its jobs.
  bool isEnabled(DWORD deviceHandle);
  /// Answers 0 when the device's reports will come. The document's job keeps the device open until it is marked.
  int registerFor(DWORD deviceHandle);

  void queue(const Ports::Port& port, const PortInformation::Job& job);
  void noteEnded(DWORD spoolerJobId);
  /// Takes a document out that nobody marks as printed.
  void forget(DWORD spoolerJobId);

  /// For the system's notifications of printers.
  static NotificationCallback onNotification;

  /// Before the module goes.
  void stop();

private:
  int noteReport(DWORD deviceHandle, WORD spoolerJobId);
  void keep(const std::shared_ptr<Waiting>& job) NEEDS_LOCK(lock_);
  /// Null when it is not time yet, or when somebody else has taken it.
  std::shared_ptr<Waiting> takeDue(DWORD spoolerJobId);
  void markWhenDue(DWORD spoolerJobId);
  /// False when the spooler's queue cannot be opened.
  bool mark(const Waiting& job);
  void release(Waiting& job);
  DWORD run(ThreadRun& run);
  static DWORD getTimeLimit();

  CriticalSection lock_;
  std::map<DWORD, std::shared_ptr<Waiting>> queue_ GUARDED_BY(lock_);
  std::unique_ptr<Thread> thread_;
  bool isRunning_ GUARDED_BY(lock_) = false;
  Event wake_{false};

  // Held over "register and count", and over "count down and unregister": of two documents the later one must not
  // lose its report to the earlier one's end.
  CriticalSection registrationLock_;
  std::map<DWORD, int> registrations_;  // by device
};

}  // namespace kiv
