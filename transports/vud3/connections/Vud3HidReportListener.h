#pragma once
#include <map>

#include "framework/base/Guarded.h"
#include "framework/threads/Thread.h"
#include "transports/common/SharedOwner.h"
#include "transports/ip/TextMap.h"
#include "transports/vud3/connections/Vud3HidConnection.h"
#include "transports/vud3/connections/Vud3InternalVisitors.h"

namespace kiv {

/// Hears the button panels of all devices. It registers this computer with each, so that people can choose it there,
/// and brings their reports to the connection of the device that has sent them. When the computer's name or PIN
/// changes, the devices learn of it within some seconds, provided that the setting "HidUdpPort" names a port for the
/// reports.
///
/// Any thread may call it. No lock is held while it waits for a device or hands a report on, but for the one that lets
/// one request go out at a time.
class Vud3HidReportListener : public SharedOwner {
public:
  /// Takes a second when there is none yet. It asks for a connection itself then: so nobody calls this who holds a lock
  /// of the Vud3ConnectionManager.
  static Vud3HidReportListener& getInstance();
  /// Null when there is none.
  static Vud3HidReportListener* find();
  static void destroyInstance();

  /// Answers as Vud3Protocol::registerScanHost. From then on the device is among those that are told of changes,
  /// whatever it has answered. 0 for a device without a handle, to which nothing is said.
  int registerHost(const std::string& transportString);
  /// Takes back the registrations of this product with all devices that it ever had. For its uninstallation.
  int unregisterAll();

  // The last one that was added gets the reports of an address.

  void addHidConnection(const std::string& transportString, Vud3HidConnection& connection);
  void removeHidConnection(const std::string& transportString, Vud3HidConnection& connection);

  // On the thread that brings up the reports:

  void setReportSource(const SocketAddress& source) { source_ = source; }
  using SharedOwner::doAccept;
  void doAccept(Data& report) override;
  void doAccept(Visitor& visitor) override {
    visitAs(&Vud3Visitor::doAtVud3HidReportListener, *this, visitor);
  }

private:
  using Connections = std::map<std::string, Vud3HidConnection*>;  // by address and port

  Vud3HidReportListener() = default;
  void initialize();
  void shutDown();
  void watch(ThreadRun& run);
  void onRegistrationInformationChange(ThreadRun& run);
  template <class Request>
  int send(const std::string& transportString);

  Connectable* connection_ = nullptr;  // from initialize to shutDown
  Guarded<Vud3HostRegistration> host_;
  CriticalSection request_;  // held from saying whom a request is for to the end of the wait for its answer
  Guarded<Connections> connections_;
  Guarded<IdNameMap> registered_;  // the devices, by handle
  SocketAddress source_;           // of the report in hand; the reading thread's own
  std::unique_ptr<Thread> watch_;
};

}  // namespace kiv
