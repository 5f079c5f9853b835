#include "core/printing/EndPrintJobTask.h"

#include "core/device/BidiTask.h"
#include "protocols/npa/NpaCommands.h"

namespace kiv {

int EndPrintJobTask::doExecute() {
  EndJobCommand command;
  command.setPrinterJobId(printer_.getJobInfo().getPrinterJobId());
  Data reply;
  int result = BidiTask(printer_, connection_, command.data(), reply).doExecute();
  return result == ERROR_INVALID_FUNCTION ? ERROR_SUCCESS : result;
}

}  // namespace kiv
