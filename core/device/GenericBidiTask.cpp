#include "core/device/GenericBidiTask.h"

#include "framework/devices/Attachment.h"
#include "framework/log/Logger.h"
#include "framework/threads/Thread.h"

namespace kiv {

GenericBidiTask::GenericBidiTask(Device& device, Connectable& connection, Data& request, Data& reply,
                                 std::string visitorName)
    : device_(device),
      connection_(connection),
      request_(request),
      reply_(reply),
      visitorName_(std::move(visitorName)) {}

int GenericBidiTask::doExecute() {
  TraceScope trace(category::kServer, "GenericBidiTask::doExecute()");
  return trace.result(exchangeOnWorker());
}

int GenericBidiTask::exchangeOnWorker() {
  int result = ERROR_SUCCESS;
  int started = guard([&] {
    Thread worker([&](ThreadRun&) -> DWORD { return result = guard([this] { return runMethod(); }); });
    worker.startAndWait();
  });
  return started ? started : result;
}

int GenericBidiTask::runMethod() {
  TraceScope trace(category::kServer, "GenericBidiTask::runMethod()");
  log(category::kBidi, kLogDetail, [this] {
    return StringBuilder("GenericBidiTask::runMethod()")
           << " handle=" << device_.getHandle() << " sent=" << request_;
  });
  bool failed;
  int result = carryOut(failed);
  if (failed) trace.log("Visitor failed");
  return trace.result(result);
}

int GenericBidiTask::carryOut(bool& failed) {
  reply_ = Data();
  request_.setStatus(ERROR_SUCCESS);
  Attachment listening(*this, device_);
  int result = visit(device_, connection_, visitorName_, &request_);
  failed = result != ERROR_SUCCESS;
  return failed ? result : request_.getStatus();
}

bool GenericBidiTask::takeReply(const Data& block) {
  if (isAnswered_.exchange(true)) return false;
  reply_ = block;
  detachFrom(device_);
  return true;
}

}  // namespace kiv
