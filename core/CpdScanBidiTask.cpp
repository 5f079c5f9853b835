/*
 * Exchanges an escape command with a scanner; the command made from the request decides which
 * incoming block update() takes as the reply.
 */
#include "core/CpdScanBidiTask.h"

#include "core/DeviceCall.h"
#include "framework/Logger.h"
#include "framework/TransportNames.h"
#include "protocols/EscCommandFactory.h"

namespace kiv {

CpdScanBidiTask::CpdScanBidiTask(Device& scanner, Connectable& connection, Data& request, Data& reply)
    : GenericBidiTask(scanner, connection, request, reply, visitor::kEscCommand),
      requestCommand_(EscCommandFactory::makeCommand(request)) {}

void CpdScanBidiTask::update(Data& block) {
  // For a command without a reply, the first block that comes in ends the listening and is not
  // taken.
  if (!requestCommand_->expectsReply()) {
    detachFrom(device_);
    log(category::kBidi, kLogDetail, "CpdScanBidiTask::doUpdate() no response expected");
    return;
  }
  if (!requestCommand_->isReply(block) || !takeReply(block)) return;
  log(category::kBidi, kLogDetail,
      [&] { return describeCall("CpdScanBidiTask::doUpdate()", device_)() << " response=" << block; });
}

}  // namespace kiv
