#pragma once
#include "framework/devices/VisitorManager.h"
#include "framework/threads/Event.h"
#include "transports/common/ConnectionFactory.h"
#include "transports/common/SharedOwner.h"

namespace kiv {

/// Finds out whether anybody at an address speaks as printers do.
class Vud3Pinger : public SharedOwner {
public:
  explicit Vud3Pinger(DWORD address);

  /// Asks twice for a printer's cache, with the transport's own connections and visitors. Any answer counts;
  /// so does an address that cannot be asked. Takes some nine seconds when nobody answers.
  bool isNodeActive(ConnectionFactory& connections, VisitorManager& visitors);

  using SharedOwner::doAccept;
  void doAccept(Data&) override { answered_.set(); }

private:
  bool ask(ConnectionFactory& connections, VisitorManager& visitors);

  std::string transportString_;
  Event answered_;
};

}  // namespace kiv
