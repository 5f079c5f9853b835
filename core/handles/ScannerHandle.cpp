#include "core/handles/ScannerHandle.h"

namespace kiv {

int ScannerHandle::startJob(LONG clientId, const char* parameters) {
  return startJobOf(clientId, [&] { return device_->startJob(clientId, parameters); });
}

int ScannerHandle::endJob(LONG clientId) {
  return callInJobOf(clientId, [&](const JobUse& job) {
    int code = device_->endJob(clientId);
    if (code == ERROR_SUCCESS || !device_->isInJob()) clients_.endJob(job);
    return code;
  });
}

int ScannerHandle::cancelJob(LONG clientId) {
  JobUse job = clients_.getJob();
  if (!job) return call(&Scanner::cancelJob, clientId);
  CriticalSectionLock lock(job->cancelLock);
  int code = device_->cancelJob(clientId);
  if (code == ERROR_SUCCESS) job->isCanceled = true;
  return code;
}

int ScannerHandle::exchangeData(LONG clientId, Data& request, Data& reply) {
  return call([&](Scanner& scanner) { return scanner.exchangeData(clientId, request, reply); });
}

int ScannerHandle::exchangeData(LONG clientId, Data& request) {
  return call([&](Scanner& scanner) { return scanner.exchangeData(clientId, request); });
}

// A second cancel would make the end wait for an answer that the scanner has given already.
void ScannerHandle::abandon(Job& job) {
  {
    CriticalSectionLock lock(job.cancelLock);
    if (!job.isCanceled)
      job.isCanceled = guard([&] { return device_->cancelJob(job.owner); }) == ERROR_SUCCESS;
  }
  device_->leaveJob();
  guard([&] { return device_->endJob(job.owner); });
  if (device_->isInJob()) guard([&] { device_->abandonJob(); });
}

}  // namespace kiv
