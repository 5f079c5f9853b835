#pragma once
#include "transports/common/protocols/Exchange.h"
#include "transports/common/protocols/Protocol.h"

namespace kiv {

/// For printers that take print data inside NPA packets:
///
///   0     A5
///   1..2  how many bytes follow here, high byte first
///   3     10 when the printer is to acknowledge the packet, else 00
///   4     00
///   5..   print data
///
/// An acknowledgement has 00 at 4, too, and the flag 80 at 3 when the printer does not take the packet: it gets
/// the same one again a second later.
class PrintProtocol : public ForwardingProtocol {
public:
  /// The packet size includes the header. Without `wraps` all data goes out as it is.
  PrintProtocol(size_t packetSize, bool isAcknowledged, bool wraps);

  using ForwardingProtocol::doAccept;
  void doAccept(Data& data) override;
  /// Consumes what the printer has taken, whose size is the attribute, also when the write fails on the way. The
  /// status is 22 when a packet was refused 45 times.
  void doWrite(Data& data) override;

protected:
  /// How a packet goes out.
  virtual void send(Data& packet) { passDown(packet); }

private:
  /// Answers a status.
  int deliver(const Data& packet);

  const size_t payloadSize_;
  const bool isAcknowledged_;
  const bool wraps_;
  Exchange acknowledgement_;
};

}  // namespace kiv
