#include "core/printing/CpdEndPrintJobTask.h"

#include "core/device/DeviceCall.h"
#include "core/printing/CancelPrintJobTask.h"
#include "core/printing/CpdPrinter.h"
#include "core/printing/CpdTrueEndOfJobPrintTask.h"
#include "core/printing/StandstillTask.h"
#include "framework/log/Logger.h"
#include "protocols/npa/CpdPrinterCache.h"

namespace kiv {
namespace {

constexpr char kName[] = "CpdEndPrintJobTask::doExecute()";
constexpr int kAttempts = 20;

}  // namespace

CpdEndPrintJobTask::CpdEndPrintJobTask(CpdPrinter& printer, Connectable& connection)
    : EndPrintJobTask(printer, connection), cpdPrinter_(printer) {}

int CpdEndPrintJobTask::doExecute() {
  TraceScope trace(category::kServer, describeCall(kName, printer_));
  const PrintJobInfo& job = printer_.getJobInfo();
  if (!job.isJobStarted()) {
    trace.log(" jobStarted = false");
  } else if (job.isJobComplete()) {
    trace.log(" getJobComplete = true");
  } else {
    trace.log(" getJobComplete = false");
    CancelPrintJobTask(printer_, connection_).doExecute();
  }
  cpdPrinter_.setBidiAllowed(true);

  trace.log(" Calling EndPrintJobTask::doExecute");
  int result = ERROR_SUCCESS;
  if (job.getPrinterJobId() == 0)
    trace.log(" not sending NPA since the printer job id is 0");
  else
    result = tellPrinter();
  if (result != ERROR_SUCCESS)
    trace.log([&] { return StringBuilder(" EndPrintJobTask::doExecute() rc=") << result; });

  trace.log(" calling CpdTrueEndOfJobPrintTask");
  const bool doQueryPrinter = result == ERROR_SUCCESS;
  CpdTrueEndOfJobPrintTask(printer_, connection_, doQueryPrinter).doExecute();
  cpdPrinter_.setCacheField(CpdPrinterCache::kStatus, Data(1, 0));
  return trace.result(cpdPrinter_.getUse().outcome.getCode());
}

/// Answers what the printer said last.
int CpdEndPrintJobTask::tellPrinter() {
  JobOutcome& outcome = cpdPrinter_.getUse().outcome;
  const bool isWhole = printer_.getJobInfo().isJobComplete();
  const bool isCut = cpdPrinter_.currentState().stateCode() == PRINTER_PRINTING_AND_ERROR;
  bool isForgotten = false;
  int result = ERROR_SUCCESS;
  for (int left = kAttempts; left > 0; --left) {
    // One that works, but says nothing of this job, would keep all others waiting for good. It is asked early, too:
    // paper may come at that very moment, and it has to print what it has before it answers anything else.
    const bool isAsked = isWhole && (left == kAttempts / 2 || left == 1);
    if (isAsked && StandstillTask(printer_, connection_).doExecute()) left = kAttempts;
    if (int number = cpdPrinter_.getUse().number->get()) printer_.getJobInfo().setPrinterJobId(number);
    result = EndPrintJobTask::doExecute();
    if (result == ERROR_SUCCESS) return result;
    // What became of the last bytes may only show behind them.
    if (result == kDamagedJob) outcome.noteDamage();
    isForgotten = isForgotten || result == ERROR_BAD_COMMAND;
    log(category::kServer, kLogDetail,
        [&] { return describeCall(kName, printer_)() << " endPrintJobTask failed rc=" << result; });
    if (isWhole && isNotTaken(result)) left = kAttempts + 1;  // it stands still
    // Its cable was out already when the last data came, so whoever ends the job knows that it is lost.
    if (isCut && result == ERROR_FILE_NOT_FOUND) break;
    Sleep(1500);
  }
  outcome.noteUnconfirmed();
  // It does not know the job: it was switched off in the middle, and has got the rest without its beginning.
  if (isForgotten) outcome.noteDamage();
  return result;
}

}  // namespace kiv
