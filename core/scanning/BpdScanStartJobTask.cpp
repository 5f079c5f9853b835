/*
 * Takes the scanner from listening to a running job: it observes the system, enters host mode,
 * creates the job object, observes that and calls its start. The overridden send refuses requests
 * once the end signal is set, so a start that is given up fails at its next step. Host mode is
 * confirmed by an event that arrives in handleSystemEvent and wakes waitForHostMode.
 */
#include "core/scanning/BpdScanStartJobTask.h"

#include "core/scanning/BpdScanJobSettings.h"
#include "core/scanning/BpdScanner.h"
#include "framework/devices/Attachment.h"
#include "framework/log/Logger.h"
#include "protocols/objectstore/ObjectStoreReplies.h"

namespace kiv {

int BpdScanStartJobTask::doExecute() {
  TraceScope trace(category::kServer, "BpdScanStartJobTask::doExecute() ");
  Attachment listening(*this, scanner_);
  // The listener and this observer must stand before host mode is requested, or its confirmation
  // could pass unheard.
  if (int code = send(makeAddObserverMessage(kSystemObserver, kSystem, kSystemUpdate)))
    return trace.result(code);
  std::string settings = BpdScanJobSettings::getInstance().get(owner_);
  bool isBusy = false;
  int code = enterHostMode(settings, isBusy);
  if (code == ERROR_SUCCESS) code = createJob(settings);
  if (code == ERROR_SUCCESS) code = startJob();
  // A busy scanner was not entered and is left alone; after other failures the request may still
  // have taken effect, so host mode is left.
  if (code != ERROR_SUCCESS && !isBusy) exitHostMode();
  return trace.result(code);
}

int BpdScanStartJobTask::send(const ObjectStoreRequest& request, std::string* reply) {
  return scanner_.isEndingJob() ? ERROR_CANCELLED : BpdHostModeTask::send(request, reply);
}

int BpdScanStartJobTask::enterHostMode(const std::string& settings, bool& isBusy) {
  std::string reply;
  if (int code = send(makeEnterHostModeMessage(settings), &reply)) return code;
  isBusy = parseResponse(reply) == -1;
  return isBusy ? ERROR_BUSY : waitForHostMode();
}

/// A scanner that still sends the data of an earlier scan gets more time.
int BpdScanStartJobTask::waitForHostMode() {
  const std::shared_ptr<Event> endSignal = scanner_.getEndSignal();
  const HANDLE events[] = {hostModeEvent_.getHandle(), endSignal->getHandle()};
  // With 7 blocks at the start and 9 after 15 s it waits again; with 9 once more it gives up.
  for (DWORD blocks = scanner_.getDataBlockCount();;) {
    DWORD woken = WaitForMultipleObjects(2, events, FALSE, 15000);
    // Of two signals at once the first handle is reported, so host mode counts before the end of
    // the job. A refusal also wakes this wait, and ends as ERROR_TIMEOUT.
    if (woken == WAIT_OBJECT_0) return hostModeEntered_ ? ERROR_SUCCESS : ERROR_TIMEOUT;
    if (woken != WAIT_TIMEOUT) return ERROR_CANCELLED;
    if (std::exchange(blocks, scanner_.getDataBlockCount()) == scanner_.getDataBlockCount())
      return ERROR_TIMEOUT;
  }
}

int BpdScanStartJobTask::createJob(const std::string& settings) {
  std::string reply;
  if (int code = send(makeHostSendJobMessage(settings), &reply)) return code;
  std::string name = parseReply(reply).text;
  scanner_.setJobObjectName(name);
  return name.empty() ? ERROR_INTERNAL_ERROR : ERROR_SUCCESS;
}

int BpdScanStartJobTask::startJob() {
  std::string job = scanner_.getJobObjectName(), reply;
  for (const char* event : {"stateChanged", "pageScanned"})
    if (int code = send(makeAddObserverMessage(getObserverName(), job, event))) return code;
  // The whole job may come right behind the reply.
  scanner_.getAsyncDataTask().resetJob(owner_);
  if (int code = send(makeCallMethodMessage(job, "start"), &reply)) return code;
  int answer = parseResponse(reply);
  return answer == kAnsweredByException || answer == -1 ? ERROR_INTERNAL_ERROR : ERROR_SUCCESS;
}

void BpdScanStartJobTask::handleSystemEvent(const std::string& detail) {
  bool isEntered = detail == "Enter HostSend OK";
  if (!isEntered && detail != "Enter HostSend Fail") return;
  // Set before the event, because the waiting thread reads it as soon as it wakes.
  hostModeEntered_ = isEntered;
  log(category::kBidi, kLogDetail,
      isEntered ? "BpdScanStartJobTask::doUpdate: entered Host Mode"
                : "BpdScanStartJobTask::doUpdate: Host Mode Failed");
  hostModeEvent_.set();
}

}  // namespace kiv
