#pragma once
#include "framework/devices/NullConnectable.h"

namespace kiv {

/// Hands out a transport's connections; one per transport. The virtual operations keep their order.
class ConnectionManager {
public:
  virtual ~ConnectionManager() = default;
  /// The top component of the owner's connection of that name ("print", "bidi", ...), never null. It stays
  /// the manager's, and goes back through doRelease.
  virtual Connectable* doGet(Connectable* owner, const std::string& transportString, const std::string& name);
  virtual void doRelease(Connectable* connection);
};

/// For a transport that cannot be had: its connections are inert.
class NullConnectionManager : public ConnectionManager {};

}  // namespace kiv
