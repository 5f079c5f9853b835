/*
 * Overrides visit methods for protocols, adapters and the mux so that each ends in refuse(), which
 * sets the error result and uses neither of the two components passed. A component without an
 * override here gets what Usb1Visitor does.
 */
#pragma once
#include "transports/usb/connections/Usb1Visitor.h"

namespace kiv {

/// Stands for an operation that this transport does not have: ends with result 1 at the first component that
/// is not a session.
class Usb1NullVisitor : public Usb1Visitor {
public:
  Usb1NullVisitor() : Usb1Visitor("Usb1NullVisitor") {}
  // The clone starts fresh: a result that a refused visit has set is not copied.
  std::unique_ptr<Usb1Visitor> clone() const override { return std::make_unique<Usb1NullVisitor>(); }

  // The name passed is only text for the log and has to be kept equal to the method's by hand.
  void doAtPrintProtocol(Connectable&, Connectable*) override { refuse("doAtPrintProtocol"); }
  void doAtPrintAdapter(Connectable&, Connectable*) override { refuse("doAtPrintAdapter"); }
  void doAtMux(Connectable&, Connectable*) override { refuse("doAtMux"); }
  void doAtUsb1NpaProtocol(Connectable&, Connectable*) override { refuse("doAtUsb1NpaProtocol"); }
  void doAtUsb1PrintProtocol(Connectable&, Connectable*) override { refuse("doAtUsb1PrintProtocol"); }
  void doAtUsb1PrintAdapter(Connectable&, Connectable*) override { refuse("doAtUsb1PrintAdapter"); }
  void doAtUsb1NpaWrapPrintProtocol(Connectable&, Connectable*) override {
    refuse("doAtUsb1NpaWrapPrintProtocol");
  }
  void doAtUsb1LocalScanProtocol(Connectable&, Connectable*) override { refuse("doAtUsb1LocalScanProtocol"); }
  void doAtUsb1ObjectStoreProtocol(Connectable&, Connectable*) override {
    refuse("doAtUsb1ObjectStoreProtocol");
  }

private:
  void refuse(const char* operation);
};

}  // namespace kiv
