#pragma once
#include "core/device/Task.h"
#include "core/device/Visit.h"

namespace kiv {

/// Makes a printer listen to NPA packets.
class StartNpaModeTask : public Task {
public:
  StartNpaModeTask(Device& device, Connectable& connection) : device_(device), connection_(connection) {}
  int doExecute() override;

private:
  Device& device_;
  Connectable& connection_;
};

}  // namespace kiv
