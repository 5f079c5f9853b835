#pragma once
#include "core/scanning/BpdHostModeTask.h"

namespace kiv {

/// Starts a scan with its owner's settings: the scanner enters host mode, creates a job, and starts it. When
/// the job is being ended meanwhile, the task gives up before its next request and answers 1223.
class BpdScanStartJobTask : public BpdHostModeTask {
public:
  BpdScanStartJobTask(BpdScanner& scanner, LONG owner) : BpdHostModeTask(scanner), owner_(owner) {}

  /// 170 when the scanner is busy, 1460 when it does not enter host mode, 1359 when there is no job.
  int doExecute() override;

private:
  void handleSystemEvent(const std::string& detail) override;
  int send(const ObjectStoreRequest& request, std::string* reply = nullptr) override;
  int enterHostMode(const std::string& settings, bool& isBusy);
  int waitForHostMode();
  int createJob(const std::string& settings);
  int startJob();

  const LONG owner_;
  std::atomic<bool> hostModeEntered_ = false;
};

}  // namespace kiv
