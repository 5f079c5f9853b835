#pragma once
// What a file of the registry holds, in the memory of this process.

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/include/windef.h"
#include "platform/registry/Database.h"

namespace platform {

// Both fill cache lines of their own: a thread that loaded them goes on to write beside them, and would stop all
// others that read.

struct alignas(64) Value {
  int64_t row;
  std::string name;
  DWORD type;
  std::string data;
};

struct alignas(64) Key {
  int64_t id;
  const Key* parent;
  std::string name;
  std::string folded;
  int64_t opened = 0;         // the key in "open" that took its place
  std::vector<Key*> keys;     // ordered by folded name
  std::vector<Value> values;  // in the order of their creation

  const Key* findKey(std::string_view foldedName) const;
  const Value* findValue(std::string_view name) const;
};

/// Where a value is in the file.
struct ValuePlace {
  int64_t key;
  int64_t row;
};

/// Its calls are serialised by the registry.
class Tree {
public:
  static constexpr int64_t kRoot = 1;

  Tree();

  /// Null when there is none, or no longer: ids are never used again.
  const Key* find(int64_t id) const;

  /// Loads what has changed in the file since the last time, within a transaction. A changed key comes with all its
  /// values, of which it may have thousands: so whoever has changed one tells which, and only that is loaded when it is
  /// all.
  void refresh(Database& file, std::optional<ValuePlace> changed = {});

private:
  void loadChanges(Database& file, std::optional<ValuePlace> changed);
  void loadValue(Key& key, int64_t row, Database& file);
  void load(Key& key, Database& file, std::set<int64_t>& stale);
  void drop(int64_t id);

  std::unordered_map<int64_t, Key> keys_;
  int64_t changes_ = -1;  // up to this one they are loaded
};

}  // namespace platform
