#pragma once
#include "core/device/Task.h"
#include "core/device/Visit.h"

namespace kiv {

/// Sends a request by one of the transport's visitors and listens to the device meanwhile. Subclasses take
/// the reply out of what arrives, in update(Data&), on the transport's thread.
///
/// The exchange runs on a thread of its own, which the caller waits for: the transports' mutexes belong to
/// threads, and the caller may hold one. What it raises becomes the result.
class GenericBidiTask : public Task, public Observer {
public:
  /// The reply starts empty, and stays so when none comes.
  GenericBidiTask(Device& device, Connectable& connection, Data& request, Data& reply,
                  std::string visitorName);

  int doExecute() override;

protected:
  int exchangeOnWorker();
  /// The worker's part.
  virtual int runMethod();
  /// Listens while the visitor is under way. `failed` tells that the transport could not carry out the
  /// exchange.
  int carryOut(bool& failed);
  /// The first one counts, and ends the listening. Answers whether this is it.
  bool takeReply(const Data& block);

  Device& device_;
  Connectable& connection_;
  Data& request_;
  Data& reply_;

private:
  const std::string visitorName_;
  std::atomic<bool> isAnswered_ = false;
};

}  // namespace kiv
