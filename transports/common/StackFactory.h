#pragma once
#include <map>

#include "framework/base/Guarded.h"
#include "transports/common/ConnectionFactory.h"
#include "transports/common/ConnectionStack.h"

namespace kiv {

/// A factory that owns the connections it has made until they are given back. Any thread may call it.
class StackFactory : public ConnectionFactory {
public:
  void doUnmake(Connectable* connection) override { drop(connection); }

protected:
  /// Answers the top component.
  Connectable* keep(std::shared_ptr<ConnectionStack> stack);
  /// Returns when no thread brings anything up any more; no lock is held meanwhile. False for what is none of its own.
  bool drop(Connectable* connection);

private:
  using Stacks = std::map<Connectable*, std::shared_ptr<ConnectionStack>>;  // by their top
  Guarded<Stacks> stacks_;
};

}  // namespace kiv
