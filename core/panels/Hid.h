#pragma once
#include "core/device/ClientCallback.h"
#include "core/device/Device.h"

namespace kiv {

/// What every button panel offers; its family overrides what it can do. All operations answer a Win32 code: 1
/// for what the family does not support, or not in its present state.
class Hid : public Device {
public:
  ~Hid() override = 0;
  int doOpen() override { return ERROR_INVALID_FUNCTION; }
  int doClose() override { return ERROR_INVALID_FUNCTION; }

  int getCurrentState(LONG& state) { return doGetCurrentState(state); }
  int setCurrentState(LONG state) { return doSetCurrentState(state); }
  int registerForReports(const ReportRegistration& client) { return doRegisterForReports(client); }
  int unregisterForReports(LONG clientId) { return doUnregisterForReports(clientId); }

protected:
  virtual int doGetCurrentState(LONG&) { return ERROR_INVALID_FUNCTION; }
  virtual int doSetCurrentState(LONG) { return ERROR_INVALID_FUNCTION; }
  virtual int doRegisterForReports(const ReportRegistration&) { return ERROR_INVALID_FUNCTION; }
  virtual int doUnregisterForReports(LONG) { return ERROR_INVALID_FUNCTION; }

  Connectable* doGetConnection(const std::string& name) override;
};

}  // namespace kiv
