#pragma once
#include "transports/common/protocols/Exchange.h"
#include "transports/common/protocols/Protocol.h"

namespace kiv {

/// Exchanges messages with the object store of a scanner, which also sends events and scan data. All that
/// comes goes up, the answers too. Plain writes are refused.
class ObjectStoreProtocol : public ForwardingProtocol {
public:
  using ForwardingProtocol::doAccept;
  void doAccept(Data& block) override;
  void doWrite(Data& data) override { Connectable::doWrite(data); }
  /// Writes a request and waits for the response, or the exception, with its id. The status is 1460 when the
  /// scanner sends no reply for 6 s; replies to others do not count as silence.
  virtual void doWriteObjectStore(Data& message);

private:
  Exchange exchange_;
};

}  // namespace kiv
