/*
 * Puts a Cpd scanner's operations to its current state and traces the results. Opening, closing,
 * starting, ending and registering go through states_.run(); canceling, abandoning and exchanging
 * data take the states' lock themselves and call the state directly. What earlier scans may still
 * have to say is kept by handle in the async data manager, and how long to wait for a cancel
 * depends on isLeft_, which each start clears.
 */
#include "core/scanning/CpdScanner.h"

#include <algorithm>

#include "core/device/DeviceCall.h"
#include "core/handles/DeviceRegistry.h"
#include "core/handles/PrinterHandle.h"
#include "core/scanning/CpdScannerAsyncDataManager.h"
#include "framework/log/Logger.h"
#include "framework/settings/Setting.h"

namespace kiv {
namespace {

/// What the transports put between the handles of a device's printer and scanner.
constexpr DWORD kHandleDistance = 400;

}  // namespace

CpdScanner::CpdScanner()
    : cancelWaitDuration_(readSetting("ScanCancelWaitDuration", 60000)),
      performanceNotifications_(readSetting("CpdScanPerformanceNotifications", 0) != 0),
      states_(*this, CpdScannerState::closed()) {
  // No change of state leads to the first one, so its entry is run here.
  currentState().doEnterState(*this);
}

std::shared_ptr<CpdLeftovers> CpdScanner::getLeftovers() {
  return CpdScannerAsyncDataManager::getInstance().getLeftovers(getHandle());
}

int CpdScanner::doOnConnectionLost() {
  TraceScope trace(category::kServer, describeCall("CpdScanner::doOnConnectionLost()", *this));
  // Comes before the state deals with the loss, so that nothing from before it is still expected.
  getLeftovers()->forget();
  return trace.result(currentState().doOnConnectionLost(*this));
}

int CpdScanner::doOpen() {
  TraceScope trace(category::kServer, describeCall("CpdScanner::doOpen()", *this));
  return trace.result(states_.run(&CpdScannerState::doOpen));
}

int CpdScanner::doClose() {
  TraceScope trace(category::kServer, "CpdScanner::doClose()");
  return trace.result(states_.run(&CpdScannerState::doClose));
}

int CpdScanner::doStartJob(LONG clientId, const char* parameters) {
  TraceScope trace(category::kServer, [=, this] {
    return describeCall("CpdScanner::doStartJob()", *this, clientId)() << " parameters=" << parameters;
  });
  isLeft_ = false;
  return trace.result(states_.run(&CpdScannerState::doStartJob, clientId, parameters));
}

// A shorter setting wins even when isLeft_ is set: 60000 becomes 10000, but 5000 stays 5000.
DWORD CpdScanner::getCancelWaitDuration() const {
  constexpr DWORD kWayBack = 10'000;  // of the carriage, from the far end of the glass
  return isLeft_ ? std::min(cancelWaitDuration_, kWayBack) : cancelWaitDuration_;
}

int CpdScanner::doEndJob(LONG clientId) {
  TraceScope trace(category::kServer, describeCall("CpdScanner::doEndJob()", *this, clientId));
  return trace.result(states_.run(&CpdScannerState::doEndJob, clientId));
}

int CpdScanner::doCancelJob(LONG clientId) {
  TraceScope trace(category::kServer, describeCall("CpdScanner::doCancelJob()", *this, clientId));
  CriticalSectionLock lock(states_.getLock());
  // Must come before the cancel: an old signal would pass for this one's, and a reset afterwards
  // could lose the new one. The lock keeps both steps together.
  cancelEvent_.reset();
  return trace.result(currentState().doCancelJob(*this));
}

void CpdScanner::doAbandonJob() {
  CriticalSectionLock lock(states_.getLock());
  // Goes straight to Open, without the state's doEndJob. Outside a job nothing happens, so a
  // closed scanner stays closed.
  if (isInJob()) setCurrentState(CpdScannerState::open());
}

int CpdScanner::doExchangeData(LONG clientId, Data& request, Data& reply) {
  TraceScope trace(category::kServer, describeCall("CpdScanner::doExchangeData(Data,Data)", *this, clientId));
  // Held for the whole exchange, so that a change of state under this lock cannot come between.
  CriticalSectionLock lock(states_.getLock());
  return trace.result(currentState().doExchangeData(*this, clientId, request, reply));
}

int CpdScanner::doExchangeData(LONG clientId, Data& request) {
  TraceScope trace(category::kServer, describeCall("CpdScanner::doExchangeData(Data)", *this, clientId));
  CriticalSectionLock lock(states_.getLock());
  return trace.result(currentState().doExchangeData(*this, clientId, request));
}

int CpdScanner::doRegisterForAsyncData(const ClientCallback<AsyncDataCallback>& client) {
  TraceScope trace(category::kServer,
                   describeCall("CpdScanner::doRegisterForAsyncData()", *this, client.clientId));
  return trace.result(states_.run(&CpdScannerState::doRegisterForAsyncData, client));
}

int CpdScanner::doUnregisterForAsyncData(LONG clientId) {
  TraceScope trace(category::kServer,
                   describeCall("CpdScanner::doUnregisterForAsyncData()", *this, clientId));
  return trace.result(states_.run(&CpdScannerState::doUnregisterForAsyncData, clientId));
}

// Succeeds in any state; the code goes to the caller through the reference and also into the
// trace.
int CpdScanner::doGetCurrentState(LONG& state) {
  TraceScope trace(category::kServer, describeCall("CpdScanner::doGetCurrentState()", *this));
  state = currentState().stateCode();
  trace.setResult((StringBuilder("ERROR_SUCCESS, state=") << state).str());
  return ERROR_SUCCESS;
}

void CpdScanner::sendPerformanceNotification(Notification& notification) {
  // Clients watch the printer, so the notification goes out under its handle: scanner 8593 gives
  // 8593 - 400 = 8193. The caller's object is changed.
  notification.handle = getHandle() - kHandleDistance;
  auto found = Printers::getInstance().find(notification.handle);
  // A client who watches must not spoil the scan.
  if (Printer* printer = found->getDevice()) guard([&] { printer->notify(notification); });
}

}  // namespace kiv
