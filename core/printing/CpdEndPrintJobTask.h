#pragma once
#include "core/printing/EndPrintJobTask.h"

namespace kiv {

class CpdPrinter;

/// Ends a Cpd printer's job, and returns when the printer has really printed it, or long enough has passed. A printer
/// that stands still, for want of paper or with an open cover, is waited for without limit, as it is for data: nobody
/// else could print on it. Answers the job's outcome.
class CpdEndPrintJobTask : public EndPrintJobTask {
public:
  CpdEndPrintJobTask(CpdPrinter& printer, Connectable& connection);
  int doExecute() override;

private:
  int tellPrinter();

  CpdPrinter& cpdPrinter_;
};

}  // namespace kiv
