#pragma once
#include "core/printing/EndPrintJobTask.h"

namespace kiv {

/// Ends a Bpd printer's job, and makes the printer listen to NPA packets again.
class BpdEndPrintJobTask : public EndPrintJobTask {
public:
  using EndPrintJobTask::EndPrintJobTask;
  int doExecute() override;
};

}  // namespace kiv
