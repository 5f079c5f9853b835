#include "transports/common/SharedConnections.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "framework/devices/ConnectionManager.h"

namespace kiv {

Connectable* SharedConnections::find(const Table& table, const std::string& key) {
  auto found = table.find(key);
  return found == table.end() ? nullptr : found->second;
}

Connectable* SharedConnections::acquire(const std::function<Connectable*(Table& table)>& choose) {
  CriticalSectionLock lock(lock_);
  Connectable* connection = choose(table_);
  if (!connection) return &NullConnectable::getInstance();
  connection->addRef();
  return connection;
}

bool SharedConnections::release(Connectable* connection) {
  CriticalSectionLock lock(lock_);
  auto entry = std::ranges::find(table_, connection, &Table::value_type::second);
  if (entry == table_.end() || connection->releaseRef() > 0) return false;
  table_.erase(entry);
  return true;
}

bool SharedConnections::contains(const std::string& key) {
  CriticalSectionLock lock(lock_);
  return table_.contains(key);
}

// Some use others: so all are closed before the first one goes.
void SharedConnections::unmakeAll(ConnectionFactory& factory) {
  Table left;
  {
    CriticalSectionLock lock(lock_);
    left.swap(table_);
  }
  for (const auto& entry : left) guard([&] { entry.second->release(); });
  for (const auto& entry : left) guard([&] { factory.doUnmake(entry.second); });
}

}  // namespace kiv
