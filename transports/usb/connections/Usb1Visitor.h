#pragma once
#include <memory>

#include "framework/devices/Connectable.h"
#include "framework/devices/Visitor.h"

namespace kiv {

/// An operation on its way through a connection of this transport. Each kind of component has an operation
/// here; a visitor overrides the one for the component that it acts on, and passes all others.
class Usb1Visitor : public Visitor {
public:
  /// A visitor made for one use may leave the name out: it is only asked for in the Usb1VisitorManager.
  explicit Usb1Visitor(std::string registrationName = "Usb1Visitor")
      : registrationName_(std::move(registrationName)) {}
  const std::string& getRegistrationName() const { return registrationName_; }

  virtual void doAtUsb1NpaProtocol(Connectable& component, Connectable* from);
  virtual void doAtUsb1PrintProtocol(Connectable& component, Connectable* from);
  virtual void doAtUsb1PrintAdapter(Connectable& component, Connectable* from);
  virtual void doAtUsb1NpaWrapPrintProtocol(Connectable& component, Connectable* from);
  virtual void doAtUsb1LocalScanProtocol(Connectable& component, Connectable* from);
  virtual void doAtUsb1EscProtocol(Connectable& component, Connectable* from);
  virtual void doAtUsb1EscDataProtocol(Connectable& component, Connectable* from);
  virtual void doAtUsb1Session(Connectable& component, Connectable* from);
  virtual void doAtUsb1ObjectStoreProtocol(Connectable& component, Connectable* from);
  /// A new one of the same class, in its initial state.
  virtual std::unique_ptr<Usb1Visitor> clone() const { return std::make_unique<Usb1Visitor>(); }

  using AtComponent = void (Usb1Visitor::*)(Connectable& component, Connectable* from);
  /// What a component does with a visitor:
  ///
  ///   void doAccept(Visitor& visitor) override {
  ///     Usb1Visitor::visit(&Usb1Visitor::doAtUsb1Session, *this, visitor);
  ///   }
  ///
  /// A visitor that is not of this transport ends here with result 1.
  static void visit(AtComponent at, Connectable& component, Visitor& visitor);

private:
  const std::string registrationName_;
};

}  // namespace kiv
