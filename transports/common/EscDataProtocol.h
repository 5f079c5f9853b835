#pragma once
#include "transports/common/FilterEscCommands.h"
#include "transports/common/Protocol.h"

namespace kiv {

/// Hands the bytes of a scanner up as whole ESC frames, one at a time.
class EscDataProtocol : public ForwardingProtocol {
public:
  using ForwardingProtocol::doAccept;
  void doAccept(Data& received) override;
  /// Forgets an unfinished frame, such as that of a scanner that went away. For the read thread only.
  virtual void clearPendingData() { filter_.clear(); }

protected:
  /// What becomes of a frame.
  virtual void acceptFrame(Data& frame) { passUp(frame); }

private:
  FilterEscCommands filter_;
};

}  // namespace kiv
