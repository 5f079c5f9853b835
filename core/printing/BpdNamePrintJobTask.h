#pragma once
#include "core/device/Task.h"
#include "core/printing/Printer.h"

namespace kiv {

/// Tells the printer what to show of its present job, and whom to charge for it. Does nothing while commands
/// are not allowed.
class BpdNamePrintJobTask : public Task {
public:
  BpdNamePrintJobTask(Printer& printer, Connectable& connection)
      : printer_(printer), connection_(connection) {}
  int doExecute() override;

private:
  Printer& printer_;
  Connectable& connection_;
};

}  // namespace kiv
