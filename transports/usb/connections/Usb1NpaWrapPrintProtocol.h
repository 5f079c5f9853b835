#pragma once
#include "transports/common/protocols/PrintProtocol.h"
#include "transports/usb/connections/Usb1Visited.h"

namespace kiv {

/// Print data for Bpd printers, which take it inside NPA packets. These are exchanged like commands, by the
/// Usb1NpaPrintProtocol below. The setting "Usb1NpaWrapping" turns it off.
class Usb1NpaWrapPrintProtocol : public Usb1Visited<PrintProtocol, &Usb1Visitor::doAtUsb1NpaWrapPrintProtocol,
                                                    "Usb1NpaWrapPrintProtocol::doAccept(Visitor): "> {
public:
  Usb1NpaWrapPrintProtocol(size_t packetSize, bool isAcknowledged);

  void doWrite(Data& data) override;

protected:
  void send(Data& packet) override;
};

}  // namespace kiv
