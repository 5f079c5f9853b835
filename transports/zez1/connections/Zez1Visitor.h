#pragma once
#include <memory>

#include "transports/common/VisitAs.h"

namespace kiv {

/// An operation on its way through a connection of this transport. Each kind of component has an operation here; a
/// visitor overrides the one for the component that it acts on. The adapter and the discoverer are the ends of its way;
/// all others pass it on.
class Zez1Visitor : public Visitor {
public:
  explicit Zez1Visitor(const char* name) { setName(name); }
  /// One that a component sends along its connection: it goes on in that direction.
  Zez1Visitor(const char* name, Connectable& sender) : Zez1Visitor(name) { setDevice(&sender); }
  /// A new one of the same class, in its initial state. Null for a visitor that is made for one use only.
  virtual std::unique_ptr<Zez1Visitor> clone() const { return nullptr; }

  virtual void doAtZez1Protocol(Connectable& component, Connectable* from) { passOn(component, from); }
  virtual void doAtZez1UdpAdapter(Connectable&, Connectable*) {}
  virtual void doAtZez1Discoverer(Connectable&, Connectable*) {}
  virtual void doAtZez1NpaProtocol(Connectable& component, Connectable* from) { passOn(component, from); }
  virtual void doAtZez1Session(Connectable& component, Connectable* from) { passOn(component, from); }
  virtual void atZez1ConfigurationSession(Connectable& component, Connectable* from) {
    passOn(component, from);
  }
};

}  // namespace kiv
