#pragma once
#include "core/device/ClientCallback.h"
#include "core/device/Device.h"

namespace kiv {

/// What every scanner offers; its family overrides what it can do. All operations answer a Win32 code: 1 for
/// what the family does not support, or not in its present state.
class Scanner : public Device {
public:
  ~Scanner() override = 0;
  int doOpen() override { return ERROR_INVALID_FUNCTION; }
  int doClose() override { return ERROR_INVALID_FUNCTION; }

  /// The parameters may be null.
  int startJob(LONG clientId, const char* parameters) { return doStartJob(clientId, parameters); }
  int endJob(LONG clientId) { return doEndJob(clientId); }
  int cancelJob(LONG clientId) { return doCancelJob(clientId); }
  /// Whether the state is one of a job's.
  bool isInJob() { return doIsInJob(); }
  /// The job's owner has gone: its end does not wait for the device as long as it would for him.
  void leaveJob() { doLeaveJob(); }
  /// Leaves the job's states without asking the device: its owner has gone and could not end it.
  void abandonJob() { doAbandonJob(); }

  /// The client has closed the scanner for the last time.
  void forgetClient(LONG clientId) { doForgetClient(clientId); }

  int exchangeData(LONG clientId, Data& request, Data& reply) {
    return doExchangeData(clientId, request, reply);
  }
  int exchangeData(LONG clientId, Data& request) { return doExchangeData(clientId, request); }
  int getCurrentState(LONG& state) { return doGetCurrentState(state); }

  int registerForAsyncData(const ClientCallback<AsyncDataCallback>& client) {
    return doRegisterForAsyncData(client);
  }
  int unregisterForAsyncData(LONG clientId) { return doUnregisterForAsyncData(clientId); }

protected:
  virtual int doStartJob(LONG, const char*) { return ERROR_INVALID_FUNCTION; }
  virtual int doEndJob(LONG) { return ERROR_INVALID_FUNCTION; }
  virtual int doCancelJob(LONG) { return ERROR_INVALID_FUNCTION; }
  virtual bool doIsInJob() { return false; }
  virtual void doLeaveJob() {}
  virtual void doAbandonJob() {}
  virtual void doForgetClient(LONG) {}
  virtual int doExchangeData(LONG, Data&, Data&) { return ERROR_INVALID_FUNCTION; }
  virtual int doExchangeData(LONG, Data&) { return ERROR_INVALID_FUNCTION; }
  virtual int doRegisterForAsyncData(const ClientCallback<AsyncDataCallback>&) {
    return ERROR_INVALID_FUNCTION;
  }
  virtual int doUnregisterForAsyncData(LONG) { return ERROR_INVALID_FUNCTION; }
  virtual int doGetCurrentState(LONG&) { return ERROR_INVALID_FUNCTION; }

  int doUpdate() override;
  Connectable* doGetConnection(const std::string& name) override;
};

}  // namespace kiv
