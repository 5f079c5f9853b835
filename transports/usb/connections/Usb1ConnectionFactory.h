#pragma once
#include "transports/common/StackFactory.h"

namespace kiv {

/// What the factories of the USB transport have in common. Each is registered under a name of its own.
class Usb1ConnectionFactory : public StackFactory {
public:
  Usb1ConnectionFactory() { setName("Usb1ConnectionFactor"); }

  /// For the transport's own questions to a device: a connection that is shared with nobody.
  virtual Connectable* doForceMake(Connectable*, const std::string&, const std::string&) {
    return &NullConnectable::getInstance();
  }
  /// A connection that others have, too, gets another owner.
  virtual void attach(Connectable& connection, Connectable& owner) { connection.setSide(0, &owner); }
};

}  // namespace kiv
