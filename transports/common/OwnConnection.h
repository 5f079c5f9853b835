#pragma once
#include <utility>

#include "transports/common/ConnectionFactory.h"

namespace kiv {

/// A connection that nobody else uses, straight from a factory, for the length of a scope. False when it
/// cannot be had.
class OwnConnection {
public:
  OwnConnection(ConnectionFactory& factory, Connectable& owner, const std::string& name,
                const std::string& transportString)
      : factory_(factory), connection_(factory.doMake(&owner, name, transportString)) {}
  ~OwnConnection() { unmake(); }
  OwnConnection(const OwnConnection&) = delete;
  OwnConnection& operator=(const OwnConnection&) = delete;

  explicit operator bool() const { return connection_ != nullptr; }
  Connectable& operator*() const { return *connection_; }
  /// Before the end of the scope. What the owner has got by then is all that it gets.
  void unmake() {
    if (Connectable* connection = std::exchange(connection_, nullptr)) factory_.doUnmake(connection);
  }

private:
  ConnectionFactory& factory_;
  Connectable* connection_;
};

}  // namespace kiv
