/*
 * Keeps one counted connection for each printer and hands it to all who ask for that printer.
 * doGet() finds or makes a connection and counts it up; doRelease() counts it down and unmakes it
 * at 0. The map and the counting are under one lock, but connections are unmade outside it.
 */
#include "transports/zez1/Zez1ConnectionManager.h"

#include <algorithm>

#include "framework/Logger.h"
#include "framework/Singleton.h"
#include "framework/TransportNames.h"
#include "protocols/Properties.h"
#include "protocols/PropertyDescriptors.h"
#include "transports/zez1/Zez1ConnectionFactories.h"
#include "transports/zez1/Zez1DeviceText.h"
#include "transports/zez1/Zez1InternalVisitors.h"

namespace kiv {
namespace {

constexpr char kCacheOnly[] = "_cache";

Singleton<Zez1ConnectionManager> instance;

void attach(Connectable& connection, Connectable* owner, DWORD address) {
  // A null owner still takes the place of the former one, but there is then no address to pass on.
  connection.setSide(0, owner);
  if (!owner || isZez1DhcpAddress(address)) return;
  Zez1AddressVisitor visitor(*owner, address);
  connection.doAccept(visitor);
}

/// A printer keeps its handle when its address changes, and two may have the same address until then.
std::string makeKey(const std::string& transportString, DWORD address) {
  // The word in front keeps a handle from matching an address with the same number: handle 0x4000
  // gives "handle 16384".
  DWORD handle;
  if (getLongProperty(transportString, property::kHandle, handle) == ERROR_SUCCESS)
    return "handle " + std::to_string(handle);
  return "address " + std::to_string(address);
}

}  // namespace

Zez1ConnectionManager& Zez1ConnectionManager::getInstance() {
  return instance.get([] { return new Zez1ConnectionManager; });
}

void Zez1ConnectionManager::destroyInstance() {
  // The map holds bare pointers, so destroying the manager alone would leave its connections
  // standing.
  if (auto* manager = instance.find()) manager->unmakeAll();
  instance.destroy();
}

/// Null when there is none that would do.
Connectable* Zez1ConnectionManager::find(const std::string& printer,
                                         const std::string& connectionName) const {
  // A request for the cache takes the printer's general connection unless that one is for
  // configuration, and then looks for a "_cache" entry. Other requests never see that entry. So
  // after a cache request made "handle 16384_cache", a request to print makes "handle 16384", and
  // the next cache request shares the latter.
  const bool isForCache = connectionName == connection::kCache;
  auto found = connections_.find(printer);
  if (found != connections_.end() && !(isForCache && found->second->name() == connection::kConfiguration))
    return found->second;
  found = isForCache ? connections_.find(printer + kCacheOnly) : connections_.end();
  return found == connections_.end() ? nullptr : found->second;
}

Connectable* Zez1ConnectionManager::doGet(Connectable* owner, const std::string& transportString,
                                          const std::string& connectionName) {
  TraceScope trace(category::kZez1Transport,
                   [&] { return StringBuilder("Zez1ConnectionManager::doGet() name=") << connectionName; });
  DWORD address;
  if (getLongProperty(transportString, property::kIpAddress, address) != ERROR_SUCCESS) {
    log(category::kZez1Transport, kLogDetail, "Unable to extract IP Address from transport string");
    return &NullConnectable::getInstance();
  }
  const std::string printer = makeKey(transportString, address);
  // Held until addRef(): otherwise two threads could each make a connection to one printer, or
  // doRelease() could unmake this one between finding and counting it.
  CriticalSectionLock lock(lock_);
  Connectable* connection = find(printer, connectionName);
  if (connection) {
    attach(*connection, owner, address);
  } else {
    connection = Zez1ConnectionFactories::getInstance().doMake(owner, connectionName, transportString);
    if (!connection) return &NullConnectable::getInstance();
    // The key is free, because find() has just looked for this very one in vain.
    connections_.emplace(printer + (connectionName == connection::kCache ? kCacheOnly : ""), connection);
  }
  connection->addRef();
  return connection;
}

void Zez1ConnectionManager::doRelease(Connectable* connection) {
  // Copied, because the trace refers to it until after doUnmake().
  const std::string name = connection->name();
  TraceScope trace(category::kZez1Transport,
                   [&] { return StringBuilder("Zez1ConnectionManager::doRelease() name=") << name; });
  if (name == connection::kNull) return;
  {
    CriticalSectionLock lock(lock_);
    auto entry = std::ranges::find(connections_, connection, [](const auto& entry) { return entry.second; });
    // Searched by pointer, as the caller has no key. One that is not in the map is not counted
    // down.
    if (entry == connections_.end() || connection->releaseRef() > 0) return;
    // Once erased, nobody can get it any more, so it can be unmade without the lock while a new
    // connection to the same printer is made.
    connections_.erase(entry);
  }
  log(category::kZez1Transport, kLogDetail,
      [&] { return StringBuilder("Zez1ConnectionManager::doRelease() ") << name << " usage count=0"; });
  Zez1ConnectionFactories::getInstance().doUnmake(connection);
}

void Zez1ConnectionManager::unmakeAll() {
  std::map<std::string, Connectable*> connections;
  {
    CriticalSectionLock lock(lock_);
    // Empties the map in one step, so that closing does not hold up others at the lock.
    connections.swap(connections_);
  }
  for (const auto& [printer, connection] : connections) {
    // Guarded one by one: a failure to close one connection must not keep it or the rest from
    // being unmade.
    guard([&] { connection->release(); });
    guard([&] { Zez1ConnectionFactories::getInstance().doUnmake(connection); });
  }
}

}  // namespace kiv
