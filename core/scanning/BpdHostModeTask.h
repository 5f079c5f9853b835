#pragma once
#include "core/device/Task.h"
#include "framework/threads/Event.h"
#include "protocols/objectstore/ObjectStoreRequests.h"

namespace kiv {

class BpdScanner;

/// What the start and the end of a Bpd scan have in common: the scanner enters or leaves the mode in which it
/// sends its scans to this host, and reports that by an event some time after its reply.
class BpdHostModeTask : public Task, public Observer {
public:
  using Observer::update;
  void update(Data& block) override;

protected:
  static constexpr char kSystem[] = "system";
  static constexpr char kSystemUpdate[] = "systemUpdate";
  static constexpr char kSystemObserver[] = "Observer_System";

  explicit BpdHostModeTask(BpdScanner& scanner) : scanner_(scanner) {}

  /// On the transport's thread: one of the system's events.
  virtual void handleSystemEvent(const std::string& detail) = 0;
  virtual int send(const ObjectStoreRequest& request, std::string* reply = nullptr);
  int exitHostMode();
  std::string getObserverName();

  BpdScanner& scanner_;
  Event hostModeEvent_;
};

}  // namespace kiv
