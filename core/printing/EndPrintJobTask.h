#pragma once
#include "core/device/Task.h"
#include "core/printing/Printer.h"

namespace kiv {

/// Tells the printer that the data of its job is complete. A printer that takes no commands is no failure.
class EndPrintJobTask : public Task {
public:
  EndPrintJobTask(Printer& printer, Connectable& connection) : printer_(printer), connection_(connection) {}
  int doExecute() override;

protected:
  Printer& printer_;
  Connectable& connection_;
};

}  // namespace kiv
