#pragma once
#include "core/device/Connection.h"
#include "core/device/JobGate.h"
#include "core/device/StateMachine.h"
#include "core/printing/CpdPrinterAlertTask.h"
#include "core/printing/CpdPrinterState.h"
#include "core/printing/JobOutcome.h"
#include "core/printing/Mwo.h"
#include "core/printing/NotificationTask.h"
#include "core/printing/Printer.h"
#include "core/printing/PrinterJobNumber.h"

namespace kiv {

/// The printer of a Cpd device. Its states decide what an operation does: see CpdPrinterState.h. Print data
/// goes through a queue with a writer of its own, unless the settings say otherwise.
class CpdPrinter : public Printer {
public:
  static constexpr char kName[] = "CpdPrinter";

  CpdPrinter();

  int doOpen() override;
  int doClose() override;
  using Printer::notify;
  void notify(Notification& notification) override;

  /// Changes a value of the stored cache, when there is one that has it.
  void setCacheField(WORD id, const Data& value);
  void setBidiAllowed(bool allowed);
  void setCurrentState(const CpdPrinterState& state);
  const CpdPrinterState& currentState() const { return states_.current(); }

  /// What the states keep with the printer, under the state lock.
  struct Use {
    std::atomic<DWORD> openCount = 0;  // also counted while a job has the lock
    Connection bidi;                   // open as long as the printer is
    Connection print;                  // as long as the job lasts, like the next one
    std::unique_ptr<PrinterJobNumber> number;
    bool isFirstWriteNotified = false;
    bool isEnding = false;
    std::string lastTaken;  // the last bytes that the printer has of the job
    JobOutcome outcome;
  };
  Use& getUse() { return use_; }
  /// For a job that goes no further.
  void purgeQueue();
  void expectCancel() override;
  void forgetClients();

protected:
  int doStartJob(const PrintJobInfo& job) override;
  int doPrint(Data& data) override;
  int doWritePrintData(Data& data) override;
  int doEndJob() override;
  int doCancelPrint() override;
  int doExchangeNpa(Data& request, Data& reply) override;
  int doGetCache(Data& cache) override;
  int doRegisterForAlerts(const ClientCallback<AlertCallback>& client) override;
  int doUnregisterForAlerts(LONG clientId) override;
  int doRegisterForNotifications(const NotificationRegistration& client) override;
  int doUnregisterForNotifications(LONG clientId) override;
  int doGetCurrentState(LONG& state) override;

private:
  /// Null when the properties do not say which printer this is.
  NotificationTask* getNotificationTask();
  int askForCache(Data& cache);
  /// Answers 0 and what the printer said last, or the code when it has said nothing.
  int takeKnownCache(Data& cache, int code, bool isAsked);
  void noteCache(const Data& cache);
  /// Answers false without asking: with the code 1 while a job runs, and with 997 when the printer has just refused a
  /// command.
  template <std::invocable Ask>
  bool askWhenIdle(Ask ask, int& code);
  void noteAnswer(int code);

  Use use_;
  StateMachine<CpdPrinter, CpdPrinterState> states_;
  JobGate gate_;
  CpdPrinterAlertTask alertTask_{*this};
  CriticalSection taskLock_;  // guards the making of the next one
  std::unique_ptr<NotificationTask> notificationTask_;
  std::atomic<bool> useMwo_ = false;  // for the present job
  std::atomic<bool> isCancelExpected_ = false;
  Mwo mwo_{*this, states_.getLock()};
};

}  // namespace kiv
