#include "core/printing/CpdEndPrintJobTask.h"

#include "core/printing/CancelPrintJobTask.h"
#include "core/printing/CpdPrinter.h"
#include "core/printing/CpdTrueEndOfJobPrintTask.h"
#include "framework/log/Logger.h"
#include "protocols/npa/CpdPrinterCache.h"

namespace kiv {
namespace {

constexpr int kAttempts = 20;

}  // namespace

CpdEndPrintJobTask::CpdEndPrintJobTask(CpdPrinter& printer, Connectable& connection)
    : EndPrintJobTask(printer, connection), cpdPrinter_(printer) {}

int CpdEndPrintJobTask::doExecute() {
  TraceScope trace(category::kServer, [this] {
    return StringBuilder("CpdEndPrintJobTask::doExecute() handle=") << printer_.getHandle();
  });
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
  JobOutcome& outcome = cpdPrinter_.getUse().outcome;
  int result = ERROR_SUCCESS;
  bool isForgotten = false;
  const bool isCut = cpdPrinter_.currentState().stateCode() == PRINTER_PRINTING_AND_ERROR;
  if (job.getPrinterJobId() == 0) {
    trace.log(" not sending NPA since the printer job id is 0");
  } else {
    for (int attempt = 0; attempt < kAttempts; ++attempt) {
      result = EndPrintJobTask::doExecute();
      if (result == ERROR_SUCCESS) break;
      // What became of the last bytes may only show behind them.
      if (result == kDamagedJob) outcome.noteDamage();
      isForgotten = isForgotten || result == ERROR_BAD_COMMAND;
      trace.log([&] { return StringBuilder(" endPrintJobTask failed rc=") << result; });
      // Its cable was out already when the last data came, so whoever ends the job knows that it is lost.
      if (isCut && result == ERROR_FILE_NOT_FOUND) break;
      Sleep(1500);
    }
  }
  if (result != ERROR_SUCCESS) {
    outcome.noteUnconfirmed();
    // It does not know the job: it was switched off in the middle, and has got the rest without its beginning.
    if (isForgotten) outcome.noteDamage();
    trace.log([&] { return StringBuilder(" EndPrintJobTask::doExecute() rc=") << result; });
  }

  trace.log(" calling CpdTrueEndOfJobPrintTask");
  const bool doQueryPrinter = result == ERROR_SUCCESS;
  CpdTrueEndOfJobPrintTask(printer_, connection_, doQueryPrinter).doExecute();
  cpdPrinter_.setCacheField(CpdPrinterCache::kStatus, Data(1, 0));
  return trace.result(outcome.getCode());
}

}  // namespace kiv
