#pragma once
#include "core/printing/StartPrintJobTask.h"

namespace kiv {

class CpdPrinter;

/// Tells a Cpd printer which day it is, when the settings want that, and then starts the job.
class CpdStartPrintJobTask : public StartPrintJobTask {
public:
  CpdStartPrintJobTask(CpdPrinter& printer, Connectable& connection, const PrintJobInfo& job);
  int doExecute() override;

private:
  void sendDate();

  CpdPrinter& cpdPrinter_;
};

}  // namespace kiv
