#include "core/device/ObjectStoreBidiTask.h"

#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/objectstore/ObjectStoreData.h"

namespace kiv {

ObjectStoreBidiTask::ObjectStoreBidiTask(Device& scanner, Connectable& connection,
                                         CriticalSection& exchangeLock, int requestId, Data& request,
                                         Data& reply)
    : GenericBidiTask(scanner, connection, request, reply, visitor::kObjectStoreData),
      exchangeLock_(exchangeLock),
      requestId_(requestId) {}

int ObjectStoreBidiTask::doExecute() {
  TraceScope trace(category::kBidi, "ObjectStoreBidiTask::doExecute()");
  return trace.result(exchangeOnWorker());
}

int ObjectStoreBidiTask::runMethod() {
  auto tell = [this](const char* what, const std::string& more = "") {
    log(category::kBidi, kLogDetail, [&] {
      return StringBuilder("ObjectStoreBidiTask::runMethod: RequestId(")
             << requestId_ << ") " << what << more;
    });
  };
  CriticalSectionLock lock(exchangeLock_);
  tell("sent: ", dataToString(request_));
  bool failed;
  int result = carryOut(failed);
  if (isException_) return ERROR_INVALID_PARAMETER;
  if (result != ERROR_SUCCESS) tell(failed ? "could not send request" : "received no response");
  return result;
}

/// What cannot be read is no reply, and the other observers still want it.
void ObjectStoreBidiTask::update(Data& block) {
  if (block.size() == 0) return;
  guard([&] {
    Data payload = unwrapObjectStoreData(block);
    bool isException = false;
    if (!ObjectStoreCommand(requestId_).matches(payload, isException)) return;
    if (isException) isException_ = true;
    if (!takeReply(payload)) return;
    auto device = [this] { return StringBuilder("Device(") << device_.getHandle() << ") "; };
    log(category::kBidi, kLogDetail,
        [&] { return device() << "command correlation:\n " << dataToString(payload); });
    if (isException) log(category::kBidi, kLogDetail, [&] { return device() << "error returned"; });
  });
}

}  // namespace kiv
