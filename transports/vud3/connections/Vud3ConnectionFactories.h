#pragma once
#include "framework/base/SingleInstance.h"
#include "transports/common/StackFactory.h"

namespace kiv {

/// Makes the connections of this transport. Of two names the first one makes a connection, and the other one finds it
/// when it is there already:
///
///   name               Cpd printers        Cpd scanners   Cpd panels
///   "bidi", "print"    print session       scan session
///   "alert", "report"                                     HID session
///   "cache"            asks in datagrams
///   "configuration"    configurer
///
/// And two for no device: "discovery" and "HidReportListener". See Vud3ConnectionFactories.cpp for what they are made
/// of.
class Vud3ConnectionFactories : public StackFactory, public SingleInstance<Vud3ConnectionFactories> {
public:
  /// Null when there is no such connection, or when the device has no address yet. What the network refuses is raised,
  /// but for scanners and panels.
  Connectable* doMake(Connectable* owner, const std::string& connectionName,
                      const std::string& transportString) override;
  void doUnmake(Connectable* connection) override;
  /// By the address of the device. Empty when there is no such connection.
  std::string makeConnectionKey(const std::string& connectionName,
                                const std::string& transportString) override;
  /// By the device's handle, if it has one: so its connection stays the same when its address changes.
  std::string makeSharedKey(const std::string& connectionName, const std::string& transportString);

private:
  friend SingleInstance;
  Vud3ConnectionFactories() = default;
};

/// False when the device has none, or is still to ask a DHCP server for one.
bool getVud3Address(const std::string& transportString, DWORD& address);

}  // namespace kiv
