/*
 * Sends the start command for NPA mode and answers what the exchange answers.
 */
#include "core/StartNpaModeTask.h"

#include "framework/TransportNames.h"
#include "protocols/NpaCommands.h"

namespace kiv {

int StartNpaModeTask::doExecute() {
  StartNpaModeCommand command;
  return exchange(device_, connection_, visitor::kStartNpaMode, command.data());
}

}  // namespace kiv
