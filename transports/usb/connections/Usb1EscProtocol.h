#pragma once
#include "transports/common/protocols/EscProtocol.h"
#include "transports/usb/connections/Usb1Visited.h"

namespace kiv {

/// Exchanges ESC commands with a Cpd scanner.
class Usb1EscProtocol : public Usb1Visited<EscProtocol, &Usb1Visitor::doAtUsb1EscProtocol,
                                           "Usb1EscProtocol::doAccept(Visitor): "> {};

}  // namespace kiv
