#pragma once
#include "core/device/Task.h"
#include "core/printing/Printer.h"

namespace kiv {

/// Waits until the printer reports the job as completed, for as long as the settings say, and tells the
/// clients that the job has come to its true end; at once when the printer is not to be asked. Always answers
/// 0.
class CpdTrueEndOfJobPrintTask : public Task {
public:
  CpdTrueEndOfJobPrintTask(Printer& printer, Connectable& connection, bool doQueryPrinter)
      : printer_(printer), connection_(connection), doQueryPrinter_(doQueryPrinter) {}
  int doExecute() override;

private:
  void waitForPrinter();
  bool isCompleted();
  void tellClients();

  Printer& printer_;
  Connectable& connection_;
  const bool doQueryPrinter_;
};

}  // namespace kiv
