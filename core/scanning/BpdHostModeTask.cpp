#include "core/scanning/BpdHostModeTask.h"

#include "core/scanning/BpdScanner.h"
#include "framework/base/Exception.h"
#include "protocols/objectstore/ObjectStoreReplies.h"

namespace kiv {

/// What cannot be read is not for this task.
void BpdHostModeTask::update(Data& block) {
  guard([&] {
    std::string_view message(reinterpret_cast<const char*>(block.data()), block.size());
    if (getMessageType(message).type != MessageType::kMethod) return;
    EventMessage event = parseEventMessage(message);
    if (event.observer == kSystemObserver) handleSystemEvent(event.detail);
  });
}

int BpdHostModeTask::send(const ObjectStoreRequest& request, std::string* reply) {
  return scanner_.sendRequest(request, reply);
}

int BpdHostModeTask::exitHostMode() {
  return send(makeExitHostModeMessage());
}

std::string BpdHostModeTask::getObserverName() {
  return makeObserverName(scanner_.getHandle());
}

}  // namespace kiv
