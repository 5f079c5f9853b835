#pragma once
#include "framework/devices/ConnectionManager.h"
#include "transports/common/SharedConnections.h"

namespace kiv {

/// Shares the connections of each device among all who use them. How often one was got and not given back is its own
/// reference count (RefCounted): at 0 it is taken apart. Any thread may call this, and waits for no device.
class Vud3ConnectionManager : public ConnectionManager {
public:
  static Vud3ConnectionManager& getInstance();
  /// Closes and takes apart what was not given back.
  static void destroyInstance();

  /// The connection's data goes to whoever asked last, and the next open to where that device is by now. Raises what
  /// the network refuses.
  Connectable* doGet(Connectable* owner, const std::string& transportString,
                     const std::string& connectionName) override;
  void doRelease(Connectable* connection) override;

  /// One that somebody has, to be given back as well; otherwise the NullConnectable.
  Connectable* findConnection(const std::string& transportString, const std::string& connectionName);
  bool hasConnection(const std::string& transportString, const std::string& connectionName);

private:
  Vud3ConnectionManager() = default;

  SharedConnections connections_;
};

}  // namespace kiv
