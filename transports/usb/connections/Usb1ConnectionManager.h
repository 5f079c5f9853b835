#pragma once
#include <map>
#include <set>

#include "framework/base/CriticalSection.h"
#include "framework/devices/ConnectionManager.h"

namespace kiv {

/// Shares the one connection of each device among all who use it, whatever name they ask for it by. How often
/// it was got and not given back is the connection's own reference count (RefCounted): at 0 it is taken apart.
class Usb1ConnectionManager : public ConnectionManager {
public:
  static Usb1ConnectionManager& getInstance();
  /// Closes and takes apart what was not given back.
  static void destroy();
  ~Usb1ConnectionManager() override;

  /// The connection's data goes to whoever asked last.
  Connectable* doGet(Connectable* owner, const std::string& transportString,
                     const std::string& connectionName) override;
  void doRelease(Connectable* connection) override;

  /// For a search that has a question to a device which is not known yet. A connection that others have goes
  /// on bringing its data to them.
  Connectable* forceGet(Connectable* owner, const std::string& transportString,
                        const std::string& connectionName);
  virtual Connectable* doForceGet(Connectable* owner, const std::string& transportString,
                                  const std::string& connectionName);

private:
  Usb1ConnectionManager() = default;
  void findDevice(const std::string& transportString);
  Connectable* getConnection(const std::string& transportString, const std::string& connectionName)
      NEEDS_LOCK(lock_);
  Connectable* addConnection(Connectable* connection, const std::string& transportString) NEEDS_LOCK(lock_);
  /// Whether that was its last use.
  bool removeConnection(Connectable* connection) NEEDS_LOCK(lock_);

  CriticalSection lock_;  // guards what follows, also while a connection is made or taken apart: nobody may
                          // get a second one to the same device
  std::map<std::string, Connectable*> connections_ GUARDED_BY(lock_);  // by handle
  std::set<Connectable*> unshared_ GUARDED_BY(lock_);                  // of devices without a handle
};

}  // namespace kiv
