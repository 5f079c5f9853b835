#include "core/panels/CpdHid.h"

#include "core/device/DeviceCall.h"
#include "core/device/DeviceRecords.h"
#include "core/panels/HidNotificationManager.h"
#include "core/panels/HidReportManager.h"
#include "framework/log/Logger.h"

namespace kiv {
namespace {

std::string describe(LONG state) {
  return (StringBuilder("ERROR_SUCCESS, state=") << state).str();
}

}  // namespace

CpdHid::CpdHid() : states_(*this, CpdHidState::closed()) {
  states_.current().doEnterState(*this);
}

int CpdHid::doOpen() {
  TraceScope trace(category::kServer, describeCall("CpdHid::doOpen()", *this));
  return trace.result(states_.run(&CpdHidState::doOpen));
}

int CpdHid::doClose() {
  TraceScope trace(category::kServer, describeCall("CpdHid::doClose()", *this));
  return trace.result(states_.run(&CpdHidState::doClose));
}

int CpdHid::doRegisterForReports(const ReportRegistration& client) {
  TraceScope trace(category::kServer, describeCall("CpdHid::doRegisterForReports()", *this, client.clientId));
  return trace.result(states_.run(&CpdHidState::doRegisterForReports));
}

int CpdHid::doUnregisterForReports(LONG clientId) {
  TraceScope trace(category::kServer, describeCall("CpdHid::doUnregisterForReports()", *this, clientId));
  return trace.result(states_.run(&CpdHidState::doUnregisterForReports));
}

// What a client raises ends that delivery, never the transport's thread.

void CpdHid::doAccept(Data& report) {
  log(category::kServer, kLogDetail,
      [&] { return describeCall("CpdHid::doAccept(Data)", *this)() << " data=" << report; });
  guard([&] { HidReportManager::getInstance().accept(getHandle(), report); });
}

int CpdHid::doHook(Notification& notification) {
  log(category::kServer, kLogDetail, [&] {
    return describeCall("CpdHid::doAccept(Notification)", *this)() << " notificationId=" << notification.id;
  });
  notification.handle = getHandle();
  guard([&] { HidNotificationManager::getInstance().acceptNotification(notification); });
  return doSetCurrentState(static_cast<LONG>(notification.id));
}

/// The next close closes the connection as usual.
int CpdHid::doOnConnectionLost() {
  TraceScope trace(category::kServer, describeCall("CpdHid::onConnectionLost()", *this));
  return trace.result(ERROR_SUCCESS);
}

int CpdHid::doPersist() {
  return DeviceRecords::getInstance().updateHid(getProperties());
}

int CpdHid::doGetCurrentState(LONG& state) {
  TraceScope trace(category::kServer, describeCall("CpdHid::doGetCurrentState()", *this));
  state = currentState_;
  trace.setResult(describe(state));
  return ERROR_SUCCESS;
}

int CpdHid::doSetCurrentState(LONG state) {
  TraceScope trace(category::kServer, describeCall("CpdHid::doSetCurrentState()", *this));
  currentState_ = state;
  trace.setResult(describe(state));
  return ERROR_SUCCESS;
}

}  // namespace kiv
