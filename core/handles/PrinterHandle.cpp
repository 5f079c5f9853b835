#include "core/handles/PrinterHandle.h"

namespace kiv {

int PrinterHandle::startJob(LONG clientId, const PrintJobInfo& job) {
  return startJobOf(clientId, [&] { return device_->startJob(job); });
}

int PrinterHandle::write(LONG clientId, Data& data) {
  return callInJobOf(clientId, [&](auto&) { return device_->print(data); });
}

int PrinterHandle::endJob(LONG clientId) {
  return callInJobOf(clientId, [&](const JobUse& job) {
    int code = guard([&] { return device_->endJob(); });
    clients_.endJob(job);
    return code;
  });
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
