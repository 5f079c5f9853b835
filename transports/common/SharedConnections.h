#pragma once
#include <functional>
#include <map>

#include "framework/base/CriticalSection.h"
#include "transports/common/ConnectionFactory.h"

namespace kiv {

/// The connections that a manager has handed out, by their keys. How often one was got and not given back is its
/// own reference count (RefCounted). Any thread may call this; nothing is closed or taken apart under its lock.
class SharedConnections {
public:
  using Table = std::map<std::string, Connectable*>;

  /// Counts one more user of the connection that `choose` finds in the table, or makes and enters there. That
  /// happens under the lock: nobody may get a second one to the same device. The NullConnectable for null.
  Connectable* acquire(const std::function<Connectable*(Table& table)>& choose);
  /// True when that was its last user: then it is not in the table any more, and the caller takes it apart.
  bool release(Connectable* connection);
  bool contains(const std::string& key);
  /// Closes and takes apart what was not given back.
  void unmakeAll(ConnectionFactory& factory);

  /// Null when there is none.
  static Connectable* find(const Table& table, const std::string& key);

private:
  CriticalSection lock_;
  Table table_ GUARDED_BY(lock_);
};

}  // namespace kiv
