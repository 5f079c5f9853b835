#pragma once
#include "framework/devices/Connectable.h"
#include "framework/devices/Visitor.h"

namespace kiv {

/// What a component does with a visitor, in a transport whose visitors are of the class Own: it calls the
/// operation for its kind.
///
///   void doAccept(Visitor& visitor) override { visitAs(&Vud3Visitor::doAtVud3Protocol, *this, visitor); }
///
/// A visitor of another class ends here with result 1.
template <class Own>
void visitAs(void (Own::*at)(Connectable& component, Connectable* from), Connectable& component,
             Visitor& visitor) {
  if (auto* own = dynamic_cast<Own*>(&visitor))
    (own->*at)(component, component.getSide(0));
  else
    visitor.setResult(ERROR_INVALID_FUNCTION);
}

}  // namespace kiv
