/*
 * Leaves host mode at the end of a scan, after cancelling a job that still runs. The scanner's
 * confirmation arrives in handleSystemEvent, which sets a flag and then the event that doExecute
 * waits on for up to 4 s. The observers come off last, but stay when host mode was not left and
 * the exit request itself failed.
 */
#include "core/scanning/BpdScanEndJobTask.h"

#include "core/scanning/BpdScanner.h"
#include "framework/devices/Attachment.h"
#include "framework/log/Logger.h"

namespace kiv {

int BpdScanEndJobTask::doExecute() {
  TraceScope trace(category::kServer, "BpdScanEndJobTask::doExecute() ");
  if (scanner_.isScanning()) trace.setResult(cancelJob());
  // Attached before the exit request goes out, so that a quick confirmation is not missed.
  Attachment listening(*this, scanner_);
  int code = exitHostMode();
  hostModeEvent_.wait(4000);
  if (!hostModeExited_) {
    trace.log("Host Mode not Exited");
    if (code != ERROR_SUCCESS) return trace.result(code);
  }
  return trace.result(removeObservers());
}

// With cancel_ set the wait has no limit of its own: CANCELING allows 10 s times the multiplier,
// then the watchdog's timeout ends waitForScan.
int BpdScanEndJobTask::cancelJob() {
  scanner_.injectEvent("Job.Cancelling");
  int code = send(makeCallMethodMessage(scanner_.getJobObjectName(), "cancel"));
  if (cancel_) {
    scanner_.setTimerPhase(BpdScanJobTimer::CANCELING);
    scanner_.waitForScan();
  }
  scanner_.setScanning(false);
  return code;
}

/// All of them, whatever the scanner says to the first.
int BpdScanEndJobTask::removeObservers() {
  std::string job = scanner_.getJobObjectName(), observer = getObserverName();
  int result = ERROR_SUCCESS;
  auto remove = [&](const std::string& name, const std::string& object, const char* event) {
    int code = send(makeRemoveObserverMessage(name, object, event));
    // The first failure is kept: codes 0, 5 and 7 give 5.
    if (result == ERROR_SUCCESS) result = code;
  };
  remove(observer, job, "stateChanged");
  remove(observer, job, "pageScanned");
  remove(kSystemObserver, kSystem, kSystemUpdate);
  return result;
}

void BpdScanEndJobTask::handleSystemEvent(const std::string& detail) {
  if (detail != "HostSend Exited") return;
  hostModeExited_ = true;
  log(category::kServer, kLogDetail, "BpdScanEndJobTask::doUpdate() Host Mode Exited");
  hostModeEvent_.set();
}

}  // namespace kiv
