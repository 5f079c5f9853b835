#pragma once
#include "core/printing/EndPrintJobTask.h"

namespace kiv {

class CpdPrinter;

/// Ends a Cpd printer's job, and returns when the printer has really printed it, or long enough has passed.
/// Answers the job's outcome.
class CpdEndPrintJobTask : public EndPrintJobTask {
public:
  CpdEndPrintJobTask(CpdPrinter& printer, Connectable& connection);
  int doExecute() override;

private:
  CpdPrinter& cpdPrinter_;
};

}  // namespace kiv
