#pragma once
#include <string>

#include "framework/devices/NullConnectable.h"

namespace kiv {

/// Builds the stack of components that connects a device, and takes it apart again.
class ConnectionFactory {
public:
  virtual ~ConnectionFactory() = default;

  /// The top component, for the device that asks. Never null: a connection that cannot be had is the
  /// NullConnectable. The caller keeps it until doUnmake.
  virtual Connectable* doMake(Connectable* owner, const std::string& connectionName,
                              const std::string& transportString);
  /// Takes back what doMake answered, the NullConnectable too.
  virtual void doUnmake(Connectable* connection);
  /// Requests with the same key share one connection.
  virtual std::string makeConnectionKey(const std::string& connectionName,
                                        const std::string& transportString);
  virtual std::string getName() const { return name_; }
  virtual void setName(const std::string& name) { name_ = name; }

private:
  std::string name_ = "default";
};

}  // namespace kiv
