#pragma once
#include "core/device/ClientCallback.h"
#include "core/device/Device.h"
#include "protocols/bytes/Notification.h"
#include "protocols/bytes/PrintJobInfo.h"

namespace kiv {

/// What every printer offers; its family overrides what it can do. All operations answer a Win32 code: 1 for
/// what the family does not support, or not in its present state.
class Printer : public Device {
public:
  ~Printer() override = 0;
  using Device::doAccept;
  /// What the printer sends, on the transport's thread.
  void doAccept(Data& data) override { notify(data); }
  void doWrite(Data& data) override;
  int doOpen() override { return ERROR_INVALID_FUNCTION; }
  int doClose() override { return ERROR_INVALID_FUNCTION; }

  int startJob(const PrintJobInfo& job) { return doStartJob(job); }
  /// Takes print data of the job. Its attribute tells how many bytes were taken; they are consumed.
  int print(Data& data) { return doPrint(data); }
  /// The same, past any queue: for the queue's own writer.
  int writePrintData(Data& data) { return doWritePrintData(data); }
  int endJob() { return doEndJob(); }
  int cancelPrint() { return doCancelPrint(); }
  /// The thread that prints will cancel: what waits in a queue need not be printed. Waits for nobody.
  virtual void expectCancel() {}

  int exchangeNpa(Data& request, Data& reply) { return doExchangeNpa(request, reply); }
  /// Fills the buffer with what the printer says about itself, without the packet's header.
  int getCache(Data& cache) { return doGetCache(cache); }
  int getCurrentState(LONG& state) { return doGetCurrentState(state); }

  int registerForAlerts(const ClientCallback<AlertCallback>& client) { return doRegisterForAlerts(client); }
  int unregisterForAlerts(LONG clientId) { return doUnregisterForAlerts(clientId); }
  int registerForNotifications(const NotificationRegistration& client) {
    return doRegisterForNotifications(client);
  }
  int unregisterForNotifications(LONG clientId) { return doUnregisterForNotifications(clientId); }
  using Subject::notify;
  /// Tells the clients that registered for notifications.
  virtual void notify(Notification&) {}

  /// The present job's record, or the last one's. Used under the state lock.
  PrintJobInfo& getJobInfo() { return jobInfo_; }
  void setJobInfo(const PrintJobInfo& job) { jobInfo_ = job; }
  /// Whether the printer sends alerts, because a client has asked for them.
  bool isAlertsRegistered() const { return alertsRegistered_; }
  void setAlertsRegistered(bool registered) { alertsRegistered_ = registered; }
  /// What the printer said last about itself. Threads of the transport and of clients use it at once: change
  /// a field in one step, with change.
  Guarded<Data>& getCacheRecord() { return cacheData_; }
  Data getCacheData() const { return cacheData_.get(); }
  void setCacheData(const Data& cache) { cacheData_.set(cache); }

protected:
  virtual int doStartJob(const PrintJobInfo&) { return ERROR_INVALID_FUNCTION; }
  virtual int doPrint(Data&) { return ERROR_INVALID_FUNCTION; }
  virtual int doWritePrintData(Data& data) { return doPrint(data); }
  virtual int doEndJob() { return ERROR_INVALID_FUNCTION; }
  virtual int doCancelPrint() { return ERROR_INVALID_FUNCTION; }
  virtual int doExchangeNpa(Data&, Data&) { return ERROR_INVALID_FUNCTION; }
  virtual int doGetCache(Data&) { return ERROR_INVALID_FUNCTION; }
  virtual int doRegisterForAlerts(const ClientCallback<AlertCallback>&) { return ERROR_INVALID_FUNCTION; }
  virtual int doUnregisterForAlerts(LONG) { return ERROR_INVALID_FUNCTION; }
  virtual int doRegisterForNotifications(const NotificationRegistration&) { return ERROR_INVALID_FUNCTION; }
  virtual int doUnregisterForNotifications(LONG) { return ERROR_INVALID_FUNCTION; }
  virtual int doGetCurrentState(LONG& state) = 0;

  /// A property is stored only when the transport has written it to the device: else the code is the
  /// transport's, and nothing changes.
  int doSetByteArray(const std::string& key, const Data& value) override;
  int doSetLong(const std::string& key, DWORD value) override;
  /// Answers 87 for a value that would be read as markup.
  int doSetString(const std::string& key, const std::string& value) override;
  int doPersist() override;
  int doUpdate() override;
  Connectable* doGetConnection(const std::string& name) override;
  int doPersistConnection(Connectable* connection, bool persist) override;

private:
  int writeProperty(const std::string& key, const std::function<void(std::string& properties)>& change);

  PrintJobInfo jobInfo_;
  std::atomic<bool> alertsRegistered_ = false;
  Guarded<Data> cacheData_;
  CriticalSection writeLock_;  // one property write at a time
};

}  // namespace kiv
