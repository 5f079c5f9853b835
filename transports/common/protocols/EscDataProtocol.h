#pragma once
#include "framework/base/Guarded.h"
#include "transports/common/protocols/FilterEscCommands.h"
#include "transports/common/protocols/Protocol.h"

namespace kiv {

/// Hands the bytes of a scanner up as whole ESC frames, one at a time.
class EscDataProtocol : public ForwardingProtocol {
public:
  using ForwardingProtocol::doAccept;
  void doAccept(Data& received) override;
  /// Forgets an unfinished frame, such as that of a scanner that went away.
  virtual void clearPendingData();

protected:
  /// What becomes of a frame.
  virtual void acceptFrame(Data& frame) { passUp(frame); }

private:
  // A thread that nobody waits for any more may still be on its way when the next one reads.
  Guarded<FilterEscCommands> filter_;
};

}  // namespace kiv
