#pragma once
#include "core/device/Task.h"
#include "core/printing/Printer.h"
#include "framework/threads/Event.h"

namespace kiv {

/// Pushes an unfinished job out of a Cpd printer, which takes whatever comes for its missing rest: zeros,
/// until it acknowledges the cancel. Always answers 0.
class CancelPrintJobTask : public Task, public Observer {
public:
  CancelPrintJobTask(Printer& printer, Connectable& connection)
      : printer_(printer), connection_(connection) {}

  int doExecute() override;
  using Observer::update;
  void update(Data& block) override;

private:
  /// Answers how many blocks it took.
  int writeZeros();

  Printer& printer_;
  Connectable& connection_;
  Event acknowledged_;
};

}  // namespace kiv
