#pragma once
#include "core/printing/PrinterAlertTask.h"

namespace kiv {

class CpdPrinter;

/// Cpd printers also tell by alerts that they were switched on again, and what has changed in their cache.
class CpdPrinterAlertTask : public PrinterAlertTask {
public:
  explicit CpdPrinterAlertTask(CpdPrinter& printer);

  using Observer::update;
  void update(Data& block) override;

private:
  void take(const Data& alert);

  CpdPrinter& printer_;
};

}  // namespace kiv
