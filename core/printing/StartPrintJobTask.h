#pragma once
#include "core/device/Task.h"
#include "core/printing/Printer.h"

namespace kiv {

/// Makes the job the printer's present one, and asks the printer for an id of its own for it: 0 when it takes
/// no commands. Answers 22 when the printer refuses the job.
class StartPrintJobTask : public Task {
public:
  StartPrintJobTask(Printer& printer, Connectable& connection, const PrintJobInfo& job);
  int doExecute() override;

protected:
  Printer& printer_;
  Connectable& connection_;
};

}  // namespace kiv
