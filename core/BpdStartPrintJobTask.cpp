/*
 * Starts a print job on a Bpd printer: the job header task goes first on the same connection, then
 * the inherited start follows and alone decides the result that is answered.
 */
#include "core/BpdStartPrintJobTask.h"

#include "core/BpdPrinter.h"
#include "core/BpdTcpJobHeaderTask.h"
#include "framework/Logger.h"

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
