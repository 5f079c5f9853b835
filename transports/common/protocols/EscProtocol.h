#pragma once
#include "transports/common/protocols/Exchange.h"
#include "transports/common/protocols/Protocol.h"
#include "transports/common/protocols/SharedTimeout.h"

namespace kiv {

/// Exchanges ESC commands with a scanner. Every frame goes up as it comes, the answers too.
class EscProtocol : public ForwardingProtocol {
public:
  /// Reads the setting "EscTimeout".
  EscProtocol();

  using ForwardingProtocol::doAccept;
  void doAccept(Data& frame) override;
  /// Writes one command, and waits for its answer when it has one. The status tells how that went: 1460 when
  /// the device was silent, or answered something else, for scanners answer in turn.
  virtual void doWriteEsc(Data& command);

protected:
  inline static SharedTimeout replyTimeout_{4000};

private:
  Exchange exchange_;
};

}  // namespace kiv
