#pragma once
// What the system library can have done inside a connection, see Zez1VisitorManager. Each visitor acts on one kind of
// component; the result tells how that went.

#include "framework/devices/TransportNames.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/common/NamedVisitor.h"
#include "transports/zez1/connections/Zez1Visitor.h"

namespace kiv {

/// Asks a printer for its cache, which comes up as data.
class Zez1CacheVisitor : public NamedVisitor<Zez1CacheVisitor, Zez1Visitor> {
public:
  static constexpr auto& kName = visitor::kCacheData;
  void doAtZez1Protocol(Connectable& component, Connectable* from) override;
};

/// Exchanges an NPA packet with a printer.
class Zez1NpaVisitor : public NamedVisitor<Zez1NpaVisitor, Zez1Visitor> {
public:
  static constexpr auto& kName = visitor::kNpaData;
  void doAtZez1NpaProtocol(Connectable& component, Connectable* from) override;
};

/// Gives a printer another address, while it is not open. Its data is the property text, without a NUL.
class Zez1SetIpAddressVisitor : public NamedVisitor<Zez1SetIpAddressVisitor, Zez1Visitor> {
public:
  static constexpr auto& kName = property::kIpAddress;
  void doAtZez1Session(Connectable& component, Connectable* from) override;
  void atZez1ConfigurationSession(Connectable& component, Connectable* from) override;
};

/// Stands for an operation that this transport does not have.
class Zez1NullVisitor : public Zez1Visitor {
public:
  Zez1NullVisitor() : Zez1Visitor("") { setResult(ERROR_INVALID_FUNCTION); }
};

}  // namespace kiv
