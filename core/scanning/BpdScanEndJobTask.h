#pragma once
#include "core/scanning/BpdHostModeTask.h"

namespace kiv {

/// Ends a scan: cancels the job when it still runs, leaves host mode and takes back the observers. With
/// `cancel` it waits until a canceled job has stopped; the watchdog limits that.
class BpdScanEndJobTask : public BpdHostModeTask {
public:
  BpdScanEndJobTask(BpdScanner& scanner, bool cancel) : BpdHostModeTask(scanner), cancel_(cancel) {}

  int doExecute() override;

private:
  void handleSystemEvent(const std::string& detail) override;
  int cancelJob();
  int removeObservers();

  const bool cancel_;
  std::atomic<bool> hostModeExited_ = false;
};

}  // namespace kiv
