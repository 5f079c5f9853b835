#pragma once
#include "transports/common/protocols/Exchange.h"
#include "transports/common/protocols/NpaAssembler.h"
#include "transports/common/protocols/Protocol.h"
#include "transports/common/protocols/SharedTimeout.h"

namespace kiv {

/// Exchanges NPA commands with a printer. Whole messages go up, the answers too; what is no NPA goes up as it
/// is.
class NpaProtocol : public ForwardingProtocol {
public:
  using ForwardingProtocol::doAccept;
  void doAccept(Data& data) override;
  /// Writes one packet, and waits for the answer when the packet asks for one. The status tells how that went:
  /// 1460 when the printer was silent for too long. Whatever else it sends is no silence. A printer that has answered
  /// has got the packet, whatever the wire says.
  virtual void doWriteNpa(Data& packet);

protected:
  /// How a packet goes out.
  virtual void send(Data& packet) { passDown(packet); }
  /// The answer is there, perhaps while the packet is still being sent. On the thread that hears the printer, and
  /// before whoever waits for the answer can send the next packet; so it must wait for nobody.
  virtual void onAnswered() {}

  inline static SharedTimeout replyTimeout_{4000};

private:
  void acceptMessage(NpaPacket& message);

  NpaAssembler assembler_;
  Exchange exchange_;
  CriticalSection answering_;  // held from onAnswered until the answer counts
};

}  // namespace kiv
