#pragma once
#include "core/device/GenericBidiTask.h"
#include "protocols/objectstore/ObjectStoreCommand.h"

namespace kiv {

/// Asks a scanner's object store for something. The reply is the response, or the exception: then the result
/// is 87. A scanner has one exchange at a time; the others wait for it on their workers.
class ObjectStoreBidiTask : public GenericBidiTask {
public:
  ObjectStoreBidiTask(Device& scanner, Connectable& connection, CriticalSection& exchangeLock, int requestId,
                      Data& request, Data& reply);

  int doExecute() override;
  /// The exchange itself, for callers that are such a worker.
  int runMethod() override;

  using Observer::update;
  void update(Data& block) override;

private:
  CriticalSection& exchangeLock_;
  const int requestId_;
  std::atomic<bool> isException_ = false;
};

}  // namespace kiv
