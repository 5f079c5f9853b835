#pragma once
// What the system library can have done inside a connection. Each visitor acts on one kind of component; the result
// tells how that went.

#include "framework/devices/TransportNames.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/common/NamedVisitor.h"
#include "transports/vud3/connections/Vud3Visitor.h"

namespace kiv {

template <class Own>
using Vud3NamedVisitor = NamedVisitor<Own, Vud3Visitor>;

/// Asks a printer for its cache, which comes up as data.
class Vud3CacheVisitor : public Vud3NamedVisitor<Vud3CacheVisitor> {
public:
  static constexpr auto& kName = visitor::kCacheData;
  void doAtVud3Protocol(Connectable& component, Connectable* from) override;
};

/// Exchanges an NPA packet with a printer.
class Vud3NpaDataVisitor : public Vud3NamedVisitor<Vud3NpaDataVisitor> {
public:
  static constexpr auto& kName = visitor::kNpaData;
  void doAtVud3NpaProtocol(Connectable& component, Connectable* from) override;
};

/// Exchanges an ESC command with a scanner.
class Vud3EscCommandVisitor : public Vud3NamedVisitor<Vud3EscCommandVisitor> {
public:
  static constexpr auto& kName = visitor::kEscCommand;
  void doAtVud3EscProtocol(Connectable& component, Connectable* from) override;
};

/// Registers this computer with a button panel once more.
class Vud3OpenHidVisitor : public Vud3NamedVisitor<Vud3OpenHidVisitor> {
public:
  static constexpr auto& kName = visitor::kOpenHid;
  void doAtVud3HidSession(Connectable& component, Connectable* from) override;
};

/// Gives a device another address. Its data is the property text, without a NUL.
class Vud3SetIpAddressVisitor : public Vud3NamedVisitor<Vud3SetIpAddressVisitor> {
public:
  static constexpr auto& kName = property::kIpAddress;
  void atVud3ConfigurationSession(Connectable& component, Connectable* from) override;
};

/// Stands for an operation that this transport does not have.
class Vud3NullVisitor : public Vud3Visitor {
public:
  Vud3NullVisitor() : Vud3Visitor("null") { setResult(ERROR_INVALID_FUNCTION); }
};

}  // namespace kiv
