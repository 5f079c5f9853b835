#include "transports/vud3/Vud3ConnectionManager.h"

#include <algorithm>

#include "framework/Logger.h"
#include "framework/Singleton.h"
#include "framework/TransportNames.h"
#include "transports/vud3/Vud3ConnectionFactories.h"
#include "transports/vud3/Vud3HidReportListener.h"

namespace kiv {
namespace {

Singleton<Vud3ConnectionManager> instance;

void attach(Connectable& connection, Connectable* owner, const std::string& transportString) {
  connection.setSide(0, owner);
  DWORD address;
  if (!owner || !getVud3Address(transportString, address)) return;
  Vud3AddressVisitor visitor(*owner, address);
  connection.doAccept(visitor);
}

}  // namespace

Vud3ConnectionManager& Vud3ConnectionManager::getInstance() {
  return instance.get([] { return new Vud3ConnectionManager; });
}

void Vud3ConnectionManager::destroyInstance() {
  if (auto* manager = instance.find()) manager->unmakeAll();
  instance.destroy();
}

Connectable* Vud3ConnectionManager::find(const std::string& key) const {
  auto found = connections_.find(key);
  return found == connections_.end() ? nullptr : found->second;
}

Connectable* Vud3ConnectionManager::doGet(Connectable* owner, const std::string& transportString,
                                          const std::string& connectionName) {
  auto& factories = Vud3ConnectionFactories::getInstance();
  const std::string key = factories.makeSharedKey(connectionName, transportString);
  if (key.empty()) {
    log(category::kVud3Transport, kLogDetail,
        [&] { return StringBuilder("Vud3ConnectionManager::doGet() no factory for ") << connectionName; });
    return &NullConnectable::getInstance();
  }
  // A panel's connection needs it, and it needs a connection itself.
  if (connectionName == connection::kAlert) Vud3HidReportListener::getInstance();
  CriticalSectionLock lock(lock_);
  Connectable* connection = find(key);
  if (connection) {
    attach(*connection, owner, transportString);
  } else {
    connection = factories.doMake(owner, connectionName, transportString);
    if (!connection) return &NullConnectable::getInstance();
    connections_.emplace(key, connection);
  }
  connection->addRef();
  return connection;
}

void Vud3ConnectionManager::doRelease(Connectable* connection) {
  if (connection->name() == connection::kNull) return;
  {
    CriticalSectionLock lock(lock_);
    auto entry = std::ranges::find(connections_, connection, [](const auto& entry) { return entry.second; });
    if (entry == connections_.end() || connection->releaseRef() > 0) return;
    connections_.erase(entry);
  }
  Vud3ConnectionFactories::getInstance().doUnmake(connection);
}

Connectable* Vud3ConnectionManager::findConnection(const std::string& transportString,
                                                   const std::string& connectionName) {
  const std::string key =
      Vud3ConnectionFactories::getInstance().makeSharedKey(connectionName, transportString);
  CriticalSectionLock lock(lock_);
  Connectable* connection = find(key);
  if (!connection) return &NullConnectable::getInstance();
  connection->addRef();
  return connection;
}

bool Vud3ConnectionManager::hasConnection(const std::string& transportString,
                                          const std::string& connectionName) {
  const std::string key =
      Vud3ConnectionFactories::getInstance().makeSharedKey(connectionName, transportString);
  CriticalSectionLock lock(lock_);
  return find(key) != nullptr;
}

// Some use others: so all are closed before the first one goes.
void Vud3ConnectionManager::unmakeAll() {
  std::map<std::string, Connectable*> connections;
  {
    CriticalSectionLock lock(lock_);
    connections.swap(connections_);
  }
  for (const auto& [key, connection] : connections) guard([&] { connection->release(); });
  for (const auto& [key, connection] : connections)
    guard([&] { Vud3ConnectionFactories::getInstance().doUnmake(connection); });
}

}  // namespace kiv
