#include "core/printing/BpdEndPrintJobTask.h"

#include "core/printing/StartNpaModeTask.h"
#include "framework/log/Logger.h"

namespace kiv {

int BpdEndPrintJobTask::doExecute() {
  TraceScope trace(category::kServer, "BpdEndPrintJobTask::doExecute()");
  int result = EndPrintJobTask::doExecute();
  if (printer_.isBidiAllowed()) StartNpaModeTask(printer_, connection_).doExecute();
  return trace.result(result);
}

}  // namespace kiv
