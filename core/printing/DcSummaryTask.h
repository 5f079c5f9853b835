#pragma once
#include "core/device/GenericBidiTask.h"

namespace kiv {

/// Brings a printer into NPA mode and asks it how large its packets may be; the printer's properties and its
/// transport learn the answer. A printer that cannot tell is no failure.
class DcSummaryTask : public GenericBidiTask {
public:
  /// Both buffers are empty at first.
  DcSummaryTask(Device& printer, Connectable& connection, Data& request, Data& reply);

  int doExecute() override;
  using Observer::update;
  void update(Data& block) override;

protected:
  int runMethod() override;

private:
  void takeLimits();
};

}  // namespace kiv
