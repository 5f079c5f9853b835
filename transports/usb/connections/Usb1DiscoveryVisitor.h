#pragma once
#include "framework/devices/TransportNames.h"
#include "transports/usb/connections/Usb1Visitor.h"

namespace kiv {

/// Gives a device the properties that a search has found, and has it store them. For one use.
class Usb1DiscoveryVisitor : public Usb1Visitor {
public:
  explicit Usb1DiscoveryVisitor(std::string properties)
      : Usb1Visitor(visitor::kDiscoveryData), properties_(std::move(properties)) {}
  std::unique_ptr<Usb1Visitor> clone() const override {
    return std::make_unique<Usb1DiscoveryVisitor>(properties_);
  }
  void doAtDevice(Connectable& device, Connectable* from) override;

private:
  const std::string properties_;
};

}  // namespace kiv
