#pragma once
#include "framework/devices/ConnectionManager.h"
#include "transports/common/SharedConnections.h"

namespace kiv {

/// Shares one connection to each printer among all who use it, whatever they call it. Only who asks for nothing but the
/// cache has one of his own, if there is no other: that cannot print.
/// Any thread may call this, and waits for no printer.
class Zez1ConnectionManager : public ConnectionManager {
public:
  static Zez1ConnectionManager& getInstance();
  /// Closes and takes apart what was not given back.
  static void destroyInstance();

  /// The connection's data goes to whoever asked last, and what he writes to where the printer is by now.
  Connectable* doGet(Connectable* owner, const std::string& transportString,
                     const std::string& connectionName) override;
  void doRelease(Connectable* connection) override;

  /// Whether somebody has the printer with that handle open.
  bool hasConnection(DWORD handle) { return connections_.contains("handle " + std::to_string(handle)); }

private:
  Zez1ConnectionManager() = default;

  SharedConnections connections_;  // by printer; "cache" connections have a "_cache" behind it
};

}  // namespace kiv
