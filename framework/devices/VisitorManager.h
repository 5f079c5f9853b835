#pragma once
#include "framework/devices/Visitor.h"

namespace kiv {

/// Makes a transport's visitors; one per transport. The virtual operations keep their order.
class VisitorManager {
public:
  virtual ~VisitorManager() = default;
  /// A new visitor, never null: one that is not known answers 1 at the first component. It goes back through
  /// doRelease, to the module that made it.
  virtual Visitor* doGet(const std::string& name);
  virtual void doRelease(Visitor* visitor);
};

/// For a transport that cannot be had.
class NullVisitorManager : public VisitorManager {};

}  // namespace kiv
