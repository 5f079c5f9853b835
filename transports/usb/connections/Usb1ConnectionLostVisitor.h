#pragma once
#include "transports/usb/connections/Usb1Visitor.h"

namespace kiv {

/// Goes up from the adapter of a Cpd scanner that is lost: what was scanned is handed on, the session looks for the
/// scanner, and the device learns of it. The device's answer is the result.
class Usb1ConnectionLostVisitor : public Usb1Visitor {
public:
  explicit Usb1ConnectionLostVisitor(Connectable& adapter) {
    setName("Usb1ConnectionLostVisitor");
    setDevice(&adapter);
  }

  void doAtUsb1EscDataProtocol(Connectable& component, Connectable* from) override;
  void doAtUsb1Session(Connectable& component, Connectable* from) override;
  void doAtDevice(Connectable& component, Connectable* from) override;
};

}  // namespace kiv
