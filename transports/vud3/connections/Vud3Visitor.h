#pragma once
#include <memory>

#include "transports/common/VisitAs.h"

namespace kiv {

/// An operation on its way through a connection of this transport. Each kind of component has an operation
/// here; a visitor overrides the one for the component that it acts on. The adapters, the discoverer and the
/// report listener are the ends of its way; all others pass it on.
///
/// The components of the host-configuration protocol know nothing of these visitors: they have an HcpVisitor.
class Vud3Visitor : public Visitor {
public:
  explicit Vud3Visitor(const char* name = "") { setName(name); }

  /// A new one of the same class, in its initial state. Null for a visitor that is made for one use only.
  virtual std::unique_ptr<Vud3Visitor> clone() const { return nullptr; }

  virtual void doAtVud3Discoverer(Connectable& component, Connectable* from);
  virtual void doAtVud3TcpAdapter(Connectable& component, Connectable* from);
  virtual void doAtVud3UdpAdapter(Connectable& component, Connectable* from);
  virtual void doAtVud3Protocol(Connectable& component, Connectable* from);
  virtual void doAtVud3Session(Connectable& component, Connectable* from);
  virtual void doAtVud3PrintSession(Connectable& component, Connectable* from);
  virtual void doAtVud3NpaProtocol(Connectable& component, Connectable* from);
  virtual void atVud3ConfigurationSession(Connectable& component, Connectable* from);
  virtual void doAtVud3EscProtocol(Connectable& component, Connectable* from);
  virtual void doAtVud3HidConnection(Connectable& component, Connectable* from);
  virtual void doAtVud3HidReportListener(Connectable& component, Connectable* from);
  virtual void doAtVud3HidSession(Connectable& component, Connectable* from);
  virtual void doAtVud3ScanSession(Connectable& component, Connectable* from);
  virtual void doAtVud3UdpListener(Connectable& component, Connectable* from);
};

}  // namespace kiv
