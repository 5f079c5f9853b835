#pragma once
#include <algorithm>
#include <atomic>
#include <optional>
#include <vector>

#include "framework/base/CriticalSection.h"
#include "framework/base/Exception.h"
#include "framework/threads/Event.h"

namespace kiv {

/// Lets nobody wait for another client's job. A job has the device's state lock for as long as the device takes, which
/// is minutes when it is out of paper. So it shuts this gate first, and whoever comes then is answered from what is
/// known.
class JobGate {
public:
  /// Runs the start of a job behind the gate, once other threads have left, and opens it again when that fails.
  template <std::invocable Start>
  int startJob(Start start) {
    const bool isFirst = shut();
    int code = guard(start);
    if (isFirst && code != ERROR_SUCCESS) open();
    return code;
  }
  /// The job's last steps under the state lock need no device: whoever comes in now waits for them.
  void open();

  /// False, without the step, while a job runs.
  template <std::invocable Step>
  bool enter(Step step) {
    Visit visit(*this);
    if (visit.isInside()) step();
    return visit.isInside();
  }

  // Clients open and close the device also while a job runs; then they are only counted. The last close of all is for
  // the state to decide, and waits for the job.

  template <std::invocable Open>
  int countOpen(std::atomic<DWORD>& opens, Open open) {
    return count([&] { return ++opens, true; }, open);
  }
  template <std::invocable Close>
  int countClose(std::atomic<DWORD>& opens, Close close) {
    return count([&] { return opens > 1 && --opens; }, close);
  }

private:
  /// A thread's stay inside.
  class Visit {
  public:
    explicit Visit(JobGate& gate) : gate_(gate), isInside_(gate.add()) {}
    ~Visit() {
      if (isInside_) gate_.remove();
    }
    Visit(const Visit&) = delete;
    bool isInside() const { return isInside_; }

  private:
    JobGate& gate_;
    const bool isInside_;
  };

  template <class Count, class Otherwise>
  int count(Count count, Otherwise otherwise) {
    for (int code = ERROR_SUCCESS;;) {
      bool isInJob;
      {
        CriticalSectionLock lock(lock_);
        isInJob = isShut_;
        if (isInJob && count()) return ERROR_SUCCESS;
      }
      if (isInJob) return otherwise();
      if (enter([&] { code = otherwise(); })) return code;
    }
  }

  /// False when there is a job already.
  bool shut();
  bool add();
  void remove();

  CriticalSection lock_;
  bool isShut_ GUARDED_BY(lock_) = false;
  std::vector<DWORD> inside_ GUARDED_BY(lock_);  // the threads, as often as they have come in
  Event left_;
};

}  // namespace kiv
