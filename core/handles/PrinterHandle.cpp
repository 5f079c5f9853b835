#include "core/handles/PrinterHandle.h"

namespace kiv {

int PrinterHandle::startJob(LONG clientId, const PrintJobInfo& job) {
  return startJobOf(clientId, [&] { return device_->startJob(job); });
}

int PrinterHandle::write(LONG clientId, Data& data) {
  // Before the start has answered there is no job to write to, and the printer may take its time with it.
  return callInJobOf(clientId, [&](const JobUse& job) {
    return clients_.isStarting(*job) ? ERROR_ACCESS_DENIED : device_->print(data);
  });
}

int PrinterHandle::endJob(LONG clientId) {
  return callInJobOf(clientId, [&](const JobUse& job) {
    int code = guard([&] { return device_->endJob(); });
    clients_.endJob(job);
    return code == ERROR_CANCELLED && !job->isRevoked ? ERROR_SUCCESS : code;
  });
}

void PrinterHandle::requestCancel(LONG clientId) {
  JobUse job = clients_.getJob();
  if (!job) return;
  if (job->owner != clientId) job->isRevoked = true;
  device_->expectCancel();
}

int PrinterHandle::cancelPrint(LONG) {
  JobUse job = clients_.getJob();  // until it is canceled, no other begins
  return call(&Printer::cancelPrint);
}

// A write or an end may be waiting for the printer: the cancel throws the queued data away and frees both.
void PrinterHandle::abandon(Job&) {
  guard([this] { return device_->cancelPrint(); });
  guard([this] { return device_->endJob(); });
}

}  // namespace kiv
