#pragma once
#include <map>

#include "framework/ConnectionManager.h"
#include "framework/CriticalSection.h"

namespace kiv {

/// Shares one connection to each printer among all who use it, whatever they call it. Only who asks for nothing but the cache
/// has one of his own, if there is no other: that cannot print. How often a connection was got and not given back is its own
/// reference count (RefCounted): at 0 it is taken apart. Any thread may call this, and waits for no printer.
class Zez1ConnectionManager : public ConnectionManager {
public:
  static Zez1ConnectionManager& getInstance();
  /// Closes and takes apart what was not given back.
  static void destroyInstance();

  /// The connection's data goes to whoever asked last, and what he writes to where the printer is by now.
  Connectable* doGet(Connectable* owner, const std::string& transportString,
                     const std::string& connectionName) override;
  void doRelease(Connectable* connection) override;

private:
  Zez1ConnectionManager() = default;
  Connectable* find(const std::string& printer, const std::string& connectionName) const;
  void unmakeAll();

  CriticalSection lock_;  // guards the connections, also while one is made
  std::map<std::string, Connectable*>
      connections_;  // by printer; "cache" connections have a "_cache" behind it
};

}  // namespace kiv
