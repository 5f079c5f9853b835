#include "core/printing/BpdStartPrintJobTask.h"

#include "core/printing/BpdPrinter.h"
#include "core/printing/BpdTcpJobHeaderTask.h"
#include "framework/log/Logger.h"

namespace kiv {

BpdStartPrintJobTask::BpdStartPrintJobTask(BpdPrinter& printer, Connectable& connection,
                                           const PrintJobInfo& job)
    : StartPrintJobTask(printer, connection, job), bpdPrinter_(printer) {}

int BpdStartPrintJobTask::doExecute() {
  TraceScope trace(category::kServer, [this] {
    return StringBuilder("BpdStartPrintJobTask::doExecute() handle=") << printer_.getHandle();
  });
  BpdTcpJobHeaderTask(bpdPrinter_, connection_).doExecute();
  return trace.result(StartPrintJobTask::doExecute());
}

}  // namespace kiv
