#pragma once
#include "core/device/Task.h"
#include "core/printing/Printer.h"

namespace kiv {

/// Has the transport fetch what a Cpd printer says about itself. The buffer comes filled to its capacity, and
/// holds the record without its packet header afterwards. Answers 1 when the transport has no such channel,
/// and 1460 when no reply came that fits.
class CacheTask : public Task, public Observer {
public:
  CacheTask(Printer& printer, Connectable& connection, Data& cache)
      : printer_(printer), connection_(connection), cache_(cache) {}

  int doExecute() override;
  using Observer::update;
  void update(Data& block) override;

private:
  Printer& printer_;
  Connectable& connection_;
  Data& cache_;
  bool isReceived_ = false;
};

}  // namespace kiv
