#pragma once
#include <atomic>
#include <map>
#include <memory>

#include "framework/base/Guarded.h"
#include "framework/base/SingleInstance.h"

namespace kiv {

/// What clients want of the jobs that run: a canceled job is told to its printer by the thread that writes
/// the job, after its next write.
class PrintJobFlags : public SingleInstance<PrintJobFlags> {
public:
  struct Job {
    std::atomic<bool> isCancelRequested = false;
  };

  /// Null when no job runs on that printer.
  std::shared_ptr<Job> find(DWORD handle);
  /// For a new job. An earlier one may have left its own, when its client went away.
  void add(DWORD handle);
  /// Does nothing when another job has begun meanwhile.
  void remove(DWORD handle, const std::shared_ptr<Job>& job);

private:
  friend SingleInstance;
  PrintJobFlags() = default;

  Guarded<std::map<DWORD, std::shared_ptr<Job>>> jobs_;
};

}  // namespace kiv
