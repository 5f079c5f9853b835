#pragma once
#include "framework/threads/Event.h"
#include "transports/common/SharedOwner.h"

namespace kiv {

/// Finds out whether there is a printer of this transport at an address. It has to live in a shared pointer.
class Zez1Pinger : public SharedOwner {
public:
  explicit Zez1Pinger(DWORD address) : address_(address) {}

  /// Asks twice for the printer's cache. An address that cannot be asked counts as one that somebody has. Takes some
  /// five seconds when nobody answers.
  bool isNodeActive();

  using SharedOwner::doAccept;
  void doAccept(Data&) override { answered_.set(); }

private:
  const DWORD address_;
  Event answered_;
};

}  // namespace kiv
