#pragma once
#include "transports/common/protocols/Protocol.h"
#include "transports/usb/connections/Usb1Visited.h"

namespace kiv {

/// Puts what goes to a Bpd scanner into blocks, and takes what comes out of them (StreamHeader). The marks
/// between the data go up as the core reads them: "<Page.End>" before what the block holds. An empty block with a
/// status, a failed read, goes up as it is. Keeps nothing between calls, for two threads read.
class Usb1LocalScanProtocol : public Usb1Visited<ForwardingProtocol, &Usb1Visitor::doAtUsb1LocalScanProtocol,
                                                 "Usb1LocalScanProtocol::doAccept(Visitor&): "> {
public:
  using Usb1Visited::doAccept;
  void doAccept(Data& block) override;
  /// The attribute is what was written less the header; so it is negative when not even that went out.
  void doWrite(Data& data) override;
  int doOpen() override;
  int doClose() override;
};

}  // namespace kiv
