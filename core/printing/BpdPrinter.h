#pragma once
#include "core/device/Connection.h"
#include "core/device/JobGate.h"
#include "core/device/StateMachine.h"
#include "core/printing/BpdPrinterState.h"
#include "core/printing/JobOutcome.h"
#include "core/printing/NotificationTask.h"
#include "core/printing/Printer.h"
#include "core/printing/PrinterAlertTask.h"
#include "framework/threads/Mutex.h"

namespace kiv {

/// The printer of a Bpd device. Its states decide what an operation does: see BpdPrinterState.h. It has no
/// cache to read, and print data goes straight to the device.
class BpdPrinter : public Printer {
public:
  static constexpr char kName[] = "BpdPrinter";

  BpdPrinter();

  /// What the transport tells about the printer goes to the clients, on the transport's thread.
  int doHook(Notification& notification) override;
  int doOpen() override;
  int doClose() override;
  using Printer::notify;
  void notify(Notification& notification) override { getNotificationTask().notify(notification); }

  /// Whether the printer understood NPA when it was opened. Used under the state lock.
  bool isNpaMode() const { return use_.npaMode; }
  void setBidiAllowed(bool allowed);
  void setCurrentState(const BpdPrinterState& state);
  const BpdPrinterState& currentState() const { return states_.current(); }
  /// Looks near the beginning of a job's data for the account that pays for it. Answers 1168 when there is
  /// none.
  int getAccountNumber(const Data& data, std::string& number);

  /// What the states keep with the printer, under the state lock.
  struct Use {
    std::atomic<DWORD> openCount = 0;  // also counted while a job has the lock
    Connection bidi;                   // open as long as the printer is
    Connection print;                  // as long as the job lasts
    bool npaMode = false;
    bool jobDataSeen = false;
    JobOutcome outcome;
  };
  Use& getUse() { return use_; }
  void forgetClients();

protected:
  int doStartJob(const PrintJobInfo& job) override;
  int doPrint(Data& data) override { return run(&BpdPrinterState::doPrint, data); }
  int doEndJob() override { return run(&BpdPrinterState::doEndJob); }
  int doCancelPrint() override { return run(&BpdPrinterState::doCancelPrint); }
  int doExchangeNpa(Data& request, Data& reply) override;
  int doGetCache(Data& cache) override;
  int doRegisterForAlerts(const ClientCallback<AlertCallback>& client) override {
    return alertTask_.registerClient(client);
  }
  int doUnregisterForAlerts(LONG clientId) override { return alertTask_.unregisterClient(clientId); }
  int doRegisterForNotifications(const NotificationRegistration& client) override {
    return getNotificationTask().registerClient(client);
  }
  int doUnregisterForNotifications(LONG clientId) override {
    return getNotificationTask().unregisterClient(clientId);
  }
  int doGetCurrentState(LONG& state) override;

private:
  /// An operation of the state, with the turn at the connection that it may need.
  template <class Operation, class... Arguments>
  int run(Operation operation, Arguments&&... arguments);
  NotificationTask& getNotificationTask();

  Use use_;
  StateMachine<BpdPrinter, BpdPrinterState> states_;
  JobGate gate_;
  // Held for an operation of the state, and for a client's exchange in between, which does not wait for the state lock.
  Mutex turn_{false};
  int operations_ = 0;  // of the thread that has the state lock: a client may call when he is told something
  PrinterAlertTask alertTask_{*this};
  CriticalSection taskLock_;  // guards the making of the next one, which has to know the printer's handle
  std::unique_ptr<NotificationTask> notificationTask_;
};

}  // namespace kiv
