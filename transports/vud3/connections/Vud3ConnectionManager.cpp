#include "transports/vud3/connections/Vud3ConnectionManager.h"

#include "framework/base/Singleton.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "transports/vud3/connections/Vud3ConnectionFactories.h"
#include "transports/vud3/connections/Vud3HidReportListener.h"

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
  if (auto* manager = instance.find())
    manager->connections_.unmakeAll(Vud3ConnectionFactories::getInstance());
  instance.destroy();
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
  return connections_.acquire([&](SharedConnections::Table& table) {
    Connectable* connection = SharedConnections::find(table, key);
    if (connection)
      attach(*connection, owner, transportString);
    else if ((connection = factories.doMake(owner, connectionName, transportString)))
      table.emplace(key, connection);
    return connection;
  });
}

// Nobody gives a connection back in the middle of his job.
void Vud3ConnectionManager::doRelease(Connectable* connection) {
  if (Connectable* owner = connection->getSide(0)) {
    Vud3JobOverVisitor over(*owner);
    connection->doAccept(over);
  }
  if (connections_.release(connection)) Vud3ConnectionFactories::getInstance().doUnmake(connection);
}

Connectable* Vud3ConnectionManager::findConnection(const std::string& transportString,
                                                   const std::string& connectionName) {
  const std::string key =
      Vud3ConnectionFactories::getInstance().makeSharedKey(connectionName, transportString);
  return connections_.acquire([&](auto& table) { return SharedConnections::find(table, key); });
}

bool Vud3ConnectionManager::hasConnection(const std::string& transportString,
                                          const std::string& connectionName) {
  const std::string key =
      Vud3ConnectionFactories::getInstance().makeSharedKey(connectionName, transportString);
  return connections_.contains(key);
}

}  // namespace kiv
