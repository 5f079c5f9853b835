#pragma once
#include "transports/common/protocols/ObjectStoreProtocol.h"
#include "transports/usb/connections/Usb1Visited.h"

namespace kiv {

/// The top of a Bpd scanner's connection.
class Usb1ObjectStoreProtocol
    : public Usb1Visited<ObjectStoreProtocol, &Usb1Visitor::doAtUsb1ObjectStoreProtocol,
                         "Usb1ObjectStoreProtocol::doAccept(Visitor): "> {};

}  // namespace kiv
