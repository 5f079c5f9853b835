#include "core/printing/StartPrintJobTask.h"

#include "core/device/BidiTask.h"
#include "framework/log/Logger.h"
#include "protocols/npa/NpaCommands.h"

namespace kiv {

StartPrintJobTask::StartPrintJobTask(Printer& printer, Connectable& connection, const PrintJobInfo& job)
    : printer_(printer), connection_(connection) {
  printer.setJobInfo(job);
}

int StartPrintJobTask::doExecute() {
  TraceScope trace(category::kServer, [this] {
    return StringBuilder("StartPrintJobTask::doExecute() handle=") << printer_.getHandle();
  });
  PrintJobInfo& job = printer_.getJobInfo();
  job.setPrinterJobId(0);
  StartJobCommand command;
  Data reply;
  int result = BidiTask(printer_, connection_, command.data(), reply).doExecute();
  if (result == ERROR_INVALID_FUNCTION) return trace.result(ERROR_SUCCESS);
  if (result != ERROR_SUCCESS) {
    log(category::kServer, kLogDetail, [&] { return StringBuilder("StartJobTask failed, rc=") << result; });
    return trace.result(result);
  }
  int id = 1;  // stays when the printer has accepted the job without saying more
  command.getPrinterJobId(reply, id);
  job.setPrinterJobId(id);
  trace.log([&] { return StringBuilder(" PrinterJobId=") << id; });
  return trace.result(ERROR_SUCCESS);
}

}  // namespace kiv
