#pragma once
#include <atomic>

#include "framework/base/Guarded.h"
#include "transports/common/protocols/PacketQueue.h"
#include "transports/common/protocols/Protocol.h"
#include "transports/usb/connections/Usb1Visited.h"

namespace kiv {

/// Cuts print data into blocks that the printer takes, and what the printer sends into its NPA packets.
class Usb1PrintProtocol : public Usb1Visited<ForwardingProtocol, &Usb1Visitor::doAtUsb1PrintProtocol,
                                             "Usb1PrintProtocol::doAccept(Visitor): "> {
public:
  explicit Usb1PrintProtocol(size_t writePacketSize) : writePacketSize_(writePacketSize) {}

  using Usb1Visited::doAccept;
  void doAccept(Data& received) override;
  void doWrite(Data& data) override;

  // Both may be set at any time, by other threads.

  /// Whether the echo of the adapter's ReadBreak is kept from the device above.
  void setReadLoopbackRspTrap(bool isOn) { readLoopbackRspTrap_ = isOn; }
  bool getReadLoopbackRspTrap() const { return readLoopbackRspTrap_; }
  /// Ends the next write of more than one block, or the one under way, before its next block: it counts as
  /// successful, and what is unwritten stays with the writer.
  void setFlushPrintData(bool isOn) { flushPrintData_ = isOn; }

private:
  bool takePacket(NpaPacket& packet);

  const size_t writePacketSize_;
  std::atomic<bool> readLoopbackRspTrap_ = true;
  std::atomic<bool> flushPrintData_ = false;
  // A thread that nobody waits for any more may still be on its way when the next one reads.
  Guarded<PacketQueue> received_;
};

}  // namespace kiv
