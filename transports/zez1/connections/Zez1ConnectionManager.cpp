#include "transports/zez1/connections/Zez1ConnectionManager.h"

#include "framework/base/Singleton.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/zez1/connections/Zez1ConnectionFactories.h"
#include "transports/zez1/connections/Zez1InternalVisitors.h"
#include "transports/zez1/search/Zez1DeviceText.h"

namespace kiv {
namespace {

constexpr char kCacheOnly[] = "_cache";

Singleton<Zez1ConnectionManager> instance;

void attach(Connectable& connection, Connectable* owner, DWORD address) {
  connection.setSide(0, owner);
  if (!owner || isZez1DhcpAddress(address)) return;
  Zez1AddressVisitor visitor(*owner, address);
  connection.doAccept(visitor);
}

/// A printer keeps its handle when its address changes, and two may have the same address until then.
std::string makeKey(const std::string& transportString, DWORD address) {
  DWORD handle;
  if (getLongProperty(transportString, property::kHandle, handle) == ERROR_SUCCESS)
    return "handle " + std::to_string(handle);
  return "address " + std::to_string(address);
}

/// Null when there is none that would do.
Connectable* find(const SharedConnections::Table& table, const std::string& printer, bool isForCache) {
  Connectable* connection = SharedConnections::find(table, printer);
  if (isForCache && (!connection || connection->name() == connection::kConfiguration))
    return SharedConnections::find(table, printer + kCacheOnly);
  return connection;
}

}  // namespace

Zez1ConnectionManager& Zez1ConnectionManager::getInstance() {
  return instance.get([] { return new Zez1ConnectionManager; });
}

void Zez1ConnectionManager::destroyInstance() {
  if (auto* manager = instance.find())
    manager->connections_.unmakeAll(Zez1ConnectionFactories::getInstance());
  instance.destroy();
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
  const bool isForCache = connectionName == connection::kCache;
  return connections_.acquire([&](SharedConnections::Table& table) {
    Connectable* connection = find(table, printer, isForCache);
    if (connection)
      attach(*connection, owner, address);
    else if ((connection =
                  Zez1ConnectionFactories::getInstance().doMake(owner, connectionName, transportString)))
      table.emplace(printer + (isForCache ? kCacheOnly : ""), connection);
    return connection;
  });
}

void Zez1ConnectionManager::doRelease(Connectable* connection) {
  const std::string name = connection->name();
  TraceScope trace(category::kZez1Transport,
                   [&] { return StringBuilder("Zez1ConnectionManager::doRelease() name=") << name; });
  if (!connections_.release(connection)) return;
  log(category::kZez1Transport, kLogDetail,
      [&] { return StringBuilder("Zez1ConnectionManager::doRelease() ") << name << " usage count=0"; });
  Zez1ConnectionFactories::getInstance().doUnmake(connection);
}

}  // namespace kiv
