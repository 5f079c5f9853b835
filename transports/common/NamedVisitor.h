#pragma once
#include <memory>
#include <string>

#include "framework/devices/Visitor.h"

namespace kiv {

/// A visitor that its transport hands out under the name Own::kName. Family is the class of all visitors there.
template <class Own, class Family>
class NamedVisitor : public Family {
public:
  NamedVisitor() : Family(Own::kName) {}
  std::unique_ptr<Family> clone() const override { return std::make_unique<Own>(); }
};

/// For a transport that always has the same NamedVisitors: a copy of the one with that name, and a Null for any other
/// name. The caller owns it.
template <class Null, class... Named>
Visitor* copyVisitor(const std::string& name) {
  std::unique_ptr<Visitor> copy;
  (void)((name == Named::kName && (copy = Named().clone())) || ...);
  return copy ? copy.release() : new Null;
}

}  // namespace kiv
