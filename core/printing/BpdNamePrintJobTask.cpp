#include "core/printing/BpdNamePrintJobTask.h"

#include "core/device/Visit.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/npa/NpaCommands.h"

namespace kiv {

int BpdNamePrintJobTask::doExecute() {
  TraceScope trace(category::kServer, "BpdNamePrintJobTask::doExecute() ");
  if (!printer_.isBidiAllowed()) {
    trace.log("BpdNamePrintJobTask::doExecute() Bidi is not allowed now");
    return trace.result(ERROR_SUCCESS);
  }
  const PrintJobInfo& job = printer_.getJobInfo();
  NamePrintJobCommand command;
  command.setJobInfo({.printerJobId = static_cast<int>(job.getPrinterJobId()),
                      .host = job.getText2(),
                      .job = job.getText3(),
                      .user = job.getText4(),
                      .queue = job.getText1(),
                      .account = job.getText5(),
                      .extra = "SC:TCP 9400;"});
  log(category::kServer, kLogDetail,
      [&] { return StringBuilder("BpdNamePrintJobTask::doExecute() data=") << command.data(); });
  return trace.result(visit(printer_, connection_, visitor::kNamePrintJob, &command.data()));
}

}  // namespace kiv
