#include "core/printing/StartNpaModeTask.h"

#include "framework/devices/TransportNames.h"
#include "protocols/npa/NpaCommands.h"

namespace kiv {

int StartNpaModeTask::doExecute() {
  StartNpaModeCommand command;
  return exchange(device_, connection_, visitor::kStartNpaMode, command.data());
}

}  // namespace kiv
