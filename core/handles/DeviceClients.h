#pragma once
#include <atomic>
#include <map>
#include <memory>

#include "framework/base/CriticalSection.h"

namespace kiv {

/// Who uses a device: how often each client has it open, and whose job runs. Calls in the name of a job share
/// it for their length, and the next job begins only when the last of them has left: so a late write, end or
/// cancel never meets a job of somebody else.
class DeviceClients {
public:
  struct Job {
    explicit Job(LONG owner) : owner(owner) {}

    const LONG owner;
    std::atomic<bool> isLeft = false;     // its owner has closed the device, or everybody has
    std::atomic<bool> isRevoked = false;  // another client wants it canceled
    CriticalSection cancelLock;           // held for a cancel; guards the flag
    bool isCanceled GUARDED_BY(cancelLock) = false;

  private:
    friend DeviceClients;  // whose lock guards these
    bool isStarting_ = true;
    int closesOwed_ = 0;
  };
  using JobUse = std::shared_ptr<Job>;

  void addOpen(LONG clientId);

  struct Closed {
    bool hadOpen = false;
    bool wasLast = false;  // of this client
    JobUse job;            // to be ended before the device is closed: nobody is left who could do it
  };
  Closed removeOpen(LONG clientId);

  /// Answers 0 and the job, 5 while there is one, or 1 when nobody has the device open.
  int beginJob(LONG clientId, JobUse& job);
  /// A start that is under way may reach the device at any moment, and a device in a job cannot be closed.
  /// So a close that meets one is owed by the thread that starts: then this answers true.
  bool leaveCloseToStart(Job& job);
  bool isStarting(const Job& job);
  /// Answers how many closes were left to the caller.
  int finishStart(Job& job);
  /// The job that runs; null when there is none.
  JobUse getJob();
  /// The same, but null as well when it is another client's.
  JobUse getJob(LONG owner);
  /// Nobody can go on with the job. Does nothing when it has ended already.
  void endJob(const JobUse& job);

private:
  CriticalSection lock_;
  std::map<LONG, int> opens_ GUARDED_BY(lock_);
  JobUse running_ GUARDED_BY(lock_);
  std::weak_ptr<Job> last_ GUARDED_BY(lock_);  // the running one, or one that has ended and is still in use
};

}  // namespace kiv
