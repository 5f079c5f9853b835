/*
 * Sends one raw request to a printer and takes its reply, provided that the device allows such
 * traffic. doExecute checks that and passes the exchange to a worker, runMethod carries it out and
 * logs it, and update picks the reply from the blocks that arrive.
 */
#include "core/device/BidiTask.h"

#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"

namespace kiv {

BidiTask::BidiTask(Device& printer, Connectable& connection, Data& request, Data& reply)
    : GenericBidiTask(printer, connection, request, reply, visitor::kNpaData), command_(request) {}

int BidiTask::doExecute() {
  TraceScope trace(category::kServer,
                   [this] { return StringBuilder("BidiTask::doExecute() handle=") << device_.getHandle(); });
  if (!device_.isBidiAllowed()) {
    trace.log("BidiTask::doExecute() Not currently supporting bidi, so return now");
    return trace.result(ERROR_INVALID_FUNCTION);
  }
  int result = exchangeOnWorker();
  // A successful exchange only means that a reply came. The reply itself can reject the command,
  // and that becomes an error too.
  if (result == ERROR_SUCCESS && NpaCommand(reply_).isRejected()) {
    result = ERROR_BAD_COMMAND;
    trace.log([this] { return StringBuilder(" resp: ") << reply_ << " command rejected"; });
  }
  return trace.result(result);
}

int BidiTask::runMethod() {
  auto write = [this](const LogCategory& category, const char* what, const Data& bytes) {
    log(category, kLogDetail, [&] {
      return StringBuilder("BidiTask::runMethod() Device(") << device_.getHandle() << what << bytes;
    });
  };
  write(category::kBidi, ") sent=", request_);
  bool failed;
  int result = carryOut(failed);
  if (failed) write(category::kServer, ") received no response", Data());
  return result;
}

void BidiTask::update(Data& block) {
  // A block that does not answer this command is never offered to takeReply, and only a block that
  // was taken is logged.
  if (!command_.isResponse(block) || !takeReply(block)) return;
  log(category::kBidi, kLogDetail, [&] {
    return StringBuilder("BidiTask::doUpdate() Device(") << device_.getHandle() << ") response=" << block;
  });
}

}  // namespace kiv
