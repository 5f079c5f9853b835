/*
 * Counts opens under one state lock: the first open makes the connection, the last close ends it,
 * and exchanges and alert registrations are refused while the count is 0. A job is just a flag
 * that doStartJob sets and that doPrint and doCancelPrint require. Alerts passes each block it is
 * given to the registered clients.
 */
#include "core/standin/PlainPrinter.h"

namespace kiv {

int PlainPrinter::doOpen() {
  CriticalSectionLock lock(stateLock_);
  if (openCount_ == 0) {
    // Opened in a local first, so that a failure leaves the count at 0 and bidi_ as it was.
    Connection bidi(*this, connection::kBidi);
    if (int code = bidi.open()) return code;
    bidi_ = std::move(bidi);
    storeBidiAllowed(true);
  }
  ++openCount_;
  return ERROR_SUCCESS;
}

int PlainPrinter::doClose() {
  CriticalSectionLock lock(stateLock_);
  // With a count of 2 this close leaves 1 and stops here; closing what is not open succeeds too.
  if (openCount_ == 0 || --openCount_ > 0) return ERROR_SUCCESS;
  alerts_.forgetClients();
  alerts_.detachFromAll();
  storeBidiAllowed(false);
  // The code is kept while bidi_ is reset, so the connection is given up even if closing it
  // failed.
  int code = bidi_.close();
  bidi_.reset();
  return code;
}

int PlainPrinter::doStartJob(const PrintJobInfo& job) {
  CriticalSectionLock lock(stateLock_);
  if (openCount_ == 0 || isPrinting_) return ERROR_INVALID_FUNCTION;
  setJobInfo(job);
  isPrinting_ = true;
  return ERROR_SUCCESS;
}

int PlainPrinter::doPrint(Data& data) {
  CriticalSectionLock lock(stateLock_);
  if (!isPrinting_) return ERROR_INVALID_FUNCTION;
  bidi_->doWrite(data);
  return data.getStatus();
}

int PlainPrinter::doEndJob() {
  CriticalSectionLock lock(stateLock_);
  // Clears the flag and tests its old value in one step, so a second end is refused.
  return std::exchange(isPrinting_, false) ? ERROR_SUCCESS : ERROR_INVALID_FUNCTION;
}

int PlainPrinter::doCancelPrint() {
  CriticalSectionLock lock(stateLock_);
  return isPrinting_ ? visit(*this, *bidi_, visitor::kFlushPrintBuffer) : ERROR_INVALID_FUNCTION;
}

int PlainPrinter::doExchangeNpa(Data& request, Data& reply) {
  CriticalSectionLock lock(stateLock_);
  if (openCount_ == 0) return ERROR_INVALID_FUNCTION;
  return BidiTask(*this, *bidi_, request, reply).doExecute();
}

int PlainPrinter::doGetCurrentState(LONG& state) {
  CriticalSectionLock lock(stateLock_);
  state = openCount_;
  return ERROR_SUCCESS;
}

int PlainPrinter::doRegisterForAlerts(const ClientCallback<AlertCallback>& client) {
  CriticalSectionLock lock(stateLock_);
  if (openCount_ == 0) return ERROR_INVALID_FUNCTION;
  alerts_.registerClient(client);
  alerts_.attachTo(*this);
  return ERROR_SUCCESS;
}

void PlainPrinter::Alerts::update(Data& block) {
  for (const auto& client : clients_.get())
    client.callback(printer_.getHandle(), block.data(), static_cast<DWORD>(block.size()), client.clientId);
}

}  // namespace kiv
