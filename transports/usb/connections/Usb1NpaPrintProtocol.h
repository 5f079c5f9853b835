#pragma once
#include "transports/common/protocols/NpaProtocol.h"
#include "transports/usb/connections/Usb1Visited.h"

namespace kiv {

/// Exchanges NPA commands with a printer. They go out with a time limit, unlike print data: a printer without
/// paper takes nothing, and may take its time.
class Usb1NpaPrintProtocol : public Usb1Visited<NpaProtocol, &Usb1Visitor::doAtUsb1NpaProtocol,
                                                "Usb1NpaPrintProtocol::doAccept(Visitor): "> {
public:
  void doWriteNpa(Data& packet) override;

protected:
  void send(Data& packet) override;
};

}  // namespace kiv
