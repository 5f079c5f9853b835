#include "transports/usb/connections/Usb1ConnectionManager.h"

#include <algorithm>

#include "framework/base/Singleton.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/usb/connections/Usb1ConnectionFactoryManager.h"
#include "transports/usb/search/UsbDevices.h"

namespace kiv {
namespace {

Singleton<Usb1ConnectionManager> instance;

/// A detail line of an operation.
template <class Text>
void note(const char* operation, Text text) {
  log(category::kUsb1Transport, kLogDetail,
      [&] { return StringBuilder("Usb1ConnectionManager::") << operation << text().str(); });
}

/// Empty when the text has none.
std::string handleOf(const std::string& transportString) {
  DWORD handle = 0;
  bool isKnown = getLongProperty(transportString, property::kHandle, handle) == ERROR_SUCCESS;
  return isKnown ? std::to_string(handle) : "";
}

}  // namespace

Usb1ConnectionManager& Usb1ConnectionManager::getInstance() {
  return instance.get([] { return new Usb1ConnectionManager; });
}

void Usb1ConnectionManager::destroy() {
  TraceScope trace(category::kUsb1Transport, "Usb1ConnectionManager::destroy()");
  instance.destroy();
}

Usb1ConnectionManager::~Usb1ConnectionManager() {
  for (const auto& [key, connection] : connections_) {
    note("deleteConnection(", [&] { return StringBuilder(key) << "," << connection->name() << ")"; });
    connection->release();
    Usb1ConnectionFactoryManager::getInstance().doUnmake(connection);
  }
}

// Nobody waits at a lock while a device is searched.
void Usb1ConnectionManager::findDevice(const std::string& transportString) {
  DWORD handle = 0;
  if (getLongProperty(transportString, property::kHandle, handle) != ERROR_SUCCESS) return;
  {
    CriticalSectionLock lock(lock_);
    if (connections_.contains(std::to_string(handle))) return;
  }
  UsbDevices::getInstance().get(handle);
}

Connectable* Usb1ConnectionManager::doGet(Connectable* owner, const std::string& transportString,
                                          const std::string& connectionName) {
  TraceScope trace(category::kUsb1Transport, [&] {
    return StringBuilder("Usb1ConnectionManager::doGet(connectionName=") << connectionName << "): ";
  });
  auto& factories = Usb1ConnectionFactoryManager::getInstance();
  findDevice(transportString);
  CriticalSectionLock lock(lock_);
  Connectable* connection = getConnection(transportString, connectionName);
  if (connection)
    factories.attach(*connection, *owner);
  else
    connection = factories.doMake(owner, connectionName, transportString);
  trace.setResult(ERROR_SUCCESS);
  return addConnection(connection, transportString);
}

Connectable* Usb1ConnectionManager::forceGet(Connectable* owner, const std::string& transportString,
                                             const std::string& connectionName) {
  TraceScope trace(category::kUsb1Transport, "Usb1ConnectionManager::forceGet: ");
  return doForceGet(owner, transportString, connectionName);
}

Connectable* Usb1ConnectionManager::doForceGet(Connectable* owner, const std::string& transportString,
                                               const std::string& connectionName) {
  TraceScope trace(category::kUsb1Transport, [&] {
    return StringBuilder("Usb1ConnectionManager::doForceGet(connectionName=") << connectionName << "): ";
  });
  trace.log([&] { return StringBuilder("TransportString=") << transportString << "."; });
  CriticalSectionLock lock(lock_);
  Connectable* connection = getConnection(transportString, connectionName);
  if (!connection)
    connection =
        Usb1ConnectionFactoryManager::getInstance().doForceMake(owner, connectionName, transportString);
  trace.setResult(ERROR_SUCCESS);
  return addConnection(connection, transportString);
}

void Usb1ConnectionManager::doRelease(Connectable* connection) {
  TraceScope trace(category::kUsb1Transport, [name = connection->name()] {
    return StringBuilder("Usb1ConnectionManager::doRelease(") << name << "):";
  });
  CriticalSectionLock lock(lock_);
  if (removeConnection(connection)) {
    Usb1ConnectionFactoryManager::getInstance().doUnmake(connection);
    trace.setResult(ERROR_SUCCESS);
  } else {
    trace.log("Connection not removed from registry.");
  }
}

Connectable* Usb1ConnectionManager::getConnection(const std::string& transportString,
                                                  const std::string& connectionName) {
  constexpr char kOperation[] = "getConnection: ";
  if (connectionName == connection::kCache) {
    note(kOperation, [] { return StringBuilder("connName=cache, rc=NULL."); });
    return nullptr;
  }
  std::string handle = handleOf(transportString);
  if (handle.empty()) {
    note(kOperation, [] { return StringBuilder("unable to get handle, rc=NULL."); });
    return nullptr;
  }
  auto found = connections_.find(handle);
  note(kOperation, [&] { return StringBuilder("Found connection handle=") << handle << " in registry."; });
  return found == connections_.end() ? nullptr : found->second;
}

Connectable* Usb1ConnectionManager::addConnection(Connectable* connection,
                                                  const std::string& transportString) {
  constexpr char kOperation[] = "addConnection: ";
  if (connection->name() == connection::kNull) {
    note(kOperation, [] { return StringBuilder("conn==NullConnection, NOT added to registry."); });
    return connection;
  }
  std::string handle = handleOf(transportString);
  if (handle.empty()) {
    note(kOperation, [] { return StringBuilder("TransportString missing handle, NOT added to registry."); });
    unshared_.insert(connection);
    return connection;
  }
  auto [entry, isNew] = connections_.emplace(handle, connection);
  Connectable* shared = entry->second;
  int count = shared->addRef();
  if (isNew)
    note(kOperation, [&] {
      return StringBuilder("Connection ") << handle << " added, refCount=" << count << ", added to registry.";
    });
  else
    note(kOperation, [&] {
      return StringBuilder(shared->name())
             << " found, refCount incremented, refCount=" << count << " NOT added to registry.";
    });
  // While one was being made the same thread has searched, and got this one for a question.
  if (shared != connection) Usb1ConnectionFactoryManager::getInstance().doUnmake(connection);
  return shared;
}

bool Usb1ConnectionManager::removeConnection(Connectable* connection) {
  std::string operation = "removeConnection(" + connection->name() + "): ";
  if (connection->name() == connection::kNull) {
    note(operation.c_str(), [] { return StringBuilder("conn==NullConnection, ret=false"); });
    return false;
  }
  auto entry = std::ranges::find(connections_, connection, [](const auto& entry) { return entry.second; });
  if (entry == connections_.end()) {
    note(operation.c_str(), [] { return StringBuilder("conn not in registry, rc=false."); });
    return unshared_.erase(connection) > 0;
  }
  if (int count = connection->releaseRef()) {
    note(operation.c_str(),
         [&] { return StringBuilder("ref count decremented, refCount=") << count << ", rc=false."; });
    return false;
  }
  connections_.erase(entry);
  note(operation.c_str(), [] { return StringBuilder("Conn removed from registry, rc=true."); });
  return true;
}

}  // namespace kiv
