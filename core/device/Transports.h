#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/base/SingleInstance.h"
#include "framework/devices/ConnectionManager.h"
#include "framework/devices/Discoverer.h"
#include "framework/devices/TransportDllHandler.h"
#include "framework/devices/VisitorManager.h"
#include "framework/libraries/BasicDll.h"

namespace kiv {

/// The only place that knows the transport plug-ins. Each has a name, and a file that the registry tells:
///
///   Transports\Local     "USB1" = "vr__usb1.dll"
///   Transports\Network   "VUD3" = "vr__vud3.dll"
///
/// A plug-in is loaded when somebody first needs it, a local one then looks for its devices once, and it
/// stays until it is removed or the library ends. A file counts only by its plain name, and lies beside this
/// library: everybody may write these keys, but not into that directory.
///
/// Any thread may ask. What they answer belongs to the plug-in; where there is none, it is inert and this
/// object's, never null.
class Transports : public SingleInstance<Transports> {
public:
  using Library = BasicDll<TransportDllHandler>;

  /// Ends the plug-ins in the order of their names.
  ~Transports();

  // By the property "Transport" of a device's text.
  ConnectionManager& getConnectionManager(const std::string& properties);
  VisitorManager& getVisitorManager(const std::string& properties);
  Discoverer& getDiscoverer(const std::string& transport);

  /// Null when the transport is not registered, or its plug-in does not start.
  std::shared_ptr<Library> loadTransportDll(const std::string& transport, bool discover);

  /// Appends the names of "ALL_TRANSPORT", "LOCAL_TRANSPORT" or "NETWORK_TRANSPORT"; any other filter is a
  /// name itself.
  void listTransports(const std::string& filter, std::vector<std::string>& names);

  // For the installation. They answer 0 or a Win32 code; 87 for a file name with a path.

  /// What a plug-in says about itself.
  int getTransportInfo(const std::string& fileName, std::string& transport, std::string& type);
  int addTransport(const std::string& fileName);
  /// Then looks for its devices.
  int installTransport(const std::string& fileName);
  /// By its name or its file name. No device of the transport may be open.
  int removeTransport(const std::string& transport);
  void installRegisteredTransports();
  void uninstallRegisteredTransports();

private:
  friend SingleInstance;

  /// One plug-in. Whoever comes first loads it and has it search under the lock, so that the others wait for
  /// both; the search itself comes back here on the same thread and passes.
  struct Slot {
    CriticalSection starting;
    std::shared_ptr<Library> library;
  };

  Transports() = default;
  template <class Manager>
  Manager& getManager(const char* operation, const char* exportName, const std::string& transport,
                      Manager& inert);
  /// Null when the transport is not registered.
  std::shared_ptr<Slot> findSlot(const std::string& transport);
  void forEachRegistered(const char* operation, const char* exportName, bool logsResult);
  void unload(const std::string& transport);

  CriticalSection lock_;  // guards the slots, and is never held while a plug-in runs
  std::map<std::string, std::shared_ptr<Slot>> slots_ GUARDED_BY(lock_);
  NullConnectionManager nullConnections_;
  NullVisitorManager nullVisitors_;
  NullDiscoverer nullDiscoverer_;
};

}  // namespace kiv
