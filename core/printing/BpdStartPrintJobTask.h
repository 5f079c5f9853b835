#pragma once
#include "core/printing/StartPrintJobTask.h"

namespace kiv {

class BpdPrinter;

/// Sends the job's header, and then starts the job.
class BpdStartPrintJobTask : public StartPrintJobTask {
public:
  BpdStartPrintJobTask(BpdPrinter& printer, Connectable& connection, const PrintJobInfo& job);
  int doExecute() override;

private:
  BpdPrinter& bpdPrinter_;
};

}  // namespace kiv
