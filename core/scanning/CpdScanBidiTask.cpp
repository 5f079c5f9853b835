/*
 * Picks the reply to a client's ESC request out of the blocks a scanner sends. The command made
 * from the request decides: if it expects no reply, the first block detaches the task, otherwise
 * blocks that do not answer it are passed over.
 */
#include "core/scanning/CpdScanBidiTask.h"

#include "core/device/DeviceCall.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/esc/EscCommandFactory.h"

namespace kiv {

CpdScanBidiTask::CpdScanBidiTask(Device& scanner, Connectable& connection, Data& request, Data& reply)
    : GenericBidiTask(scanner, connection, request, reply, visitor::kEscCommand),
      requestCommand_(EscCommandFactory::makeCommand(request)) {}

void CpdScanBidiTask::update(Data& block) {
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
