#include "core/panels/CpdHidState.h"

#include "core/device/DeviceCall.h"
#include "core/device/Visit.h"
#include "core/panels/CpdHid.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"

namespace kiv {
namespace {

void logCall(const char* operation, CpdHid& hid, const char* more = "") {
  log(category::kServer, kLogDetail, [&] { return describeStateCall(operation, hid)() << more; });
}

void logCount(const char* operation, CpdHid& hid, const char* before) {
  log(category::kServer, kLogDetail, [&] {
    return describeStateCall(operation, hid)() << before << "openCount=" << hid.getUse().openCount;
  });
}

int refuse(const char* operation, CpdHid& hid) {
  logCall(operation, hid, ": rc=QEN_ERROR_INVALID_FUNCTION");
  return ERROR_INVALID_FUNCTION;
}

int allow(const char* operation, CpdHid& hid) {
  logCall(operation, hid);
  return ERROR_SUCCESS;
}

class CpdHidClosed : public CpdHidState {
  void doEnterState(CpdHid& hid) const override { logCall("CpdHidClosed::doEnterState", hid); }
  int doOpen(CpdHid& hid) const override;
};

class CpdHidOpen : public CpdHidState {
  void doEnterState(CpdHid& hid) const override { logCall("CpdHidOpen::doEnterState", hid); }
  int doOpen(CpdHid& hid) const override;
  int doClose(CpdHid& hid) const override;
  int doRegisterForReports(CpdHid& hid) const override {
    return allow("CpdHidOpen::doRegisterForReports", hid);
  }
  int doUnregisterForReports(CpdHid& hid) const override {
    return allow("CpdHidOpen::doUnregisterForReports", hid);
  }
};

const CpdHidClosed kClosed;
const CpdHidOpen kOpen;

}  // namespace

const CpdHidState& CpdHidState::closed() {
  return kClosed;
}

int CpdHidState::doOpen(CpdHid& hid) const {
  ++hid.getUse().openCount;
  logCount("CpdHidState:doOpen", hid, " ");
  return ERROR_SUCCESS;
}

int CpdHidState::doClose(CpdHid& hid) const {
  logCount("CpdHidState:doClose", hid, " ");
  return ERROR_SUCCESS;
}

int CpdHidState::doRegisterForReports(CpdHid& hid) const {
  return refuse("CpdHidState::doRegisterForReports", hid);
}

int CpdHidState::doUnregisterForReports(CpdHid& hid) const {
  return refuse("CpdHidState::doUnregisterForReports", hid);
}

namespace {

int CpdHidClosed::doOpen(CpdHid& hid) const {
  TraceScope trace(category::kServer, describeStateCall("CpdHidClosed::doOpen", hid));
  CpdHid::Use& use = hid.getUse();
  Connection alert(hid, connection::kAlert);
  int code = alert.open();
  if (code == ERROR_SUCCESS) {
    hid.changeState(kOpen);
    use.alert = std::move(alert);
    use.openCount = 1;
  }
  trace.log([&] { return StringBuilder(" openCount=") << use.openCount; });
  return trace.result(code);
}

/// The transport may have something to do for each user. One that has not answers 1.
int CpdHidOpen::doOpen(CpdHid& hid) const {
  int code = visit(hid, *Connection(hid, connection::kAlert), visitor::kOpenHid);
  if (code != ERROR_SUCCESS && code != ERROR_INVALID_FUNCTION) return code;
  return CpdHidState::doOpen(hid);
}

int CpdHidOpen::doClose(CpdHid& hid) const {
  TraceScope trace(category::kServer, describeStateCall("CpdHidOpen::doClose", hid));
  CpdHid::Use& use = hid.getUse();
  int code = ERROR_SUCCESS;
  if (--use.openCount == 0) {
    logCall("CpdHid::doClose", hid, " opencount=0");
    code = use.alert.close();
    use.alert.reset();
    hid.changeState(kClosed);
  }
  logCount("CpdHidOpen::doClose", hid, ", ");
  return trace.result(code);
}

}  // namespace
}  // namespace kiv
