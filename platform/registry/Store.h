#pragma once
#include <sys/types.h>

#include <array>
#include <atomic>
#include <chrono>
#include <functional>
#include <mutex>
#include <optional>

#include "platform/registry/StoredData.h"
#include "platform/registry/Tree.h"

namespace platform {

/// Counts the changes of a file, for all processes: who has seen this number need not ask the file.
using ChangeCount = std::atomic<uint64_t>;

/// One file of the registry, what it holds, and the way to change it.
class Store {
public:
  /// Makes the file when it is missing, with these keys, as SQL. Its mode says who may change them.
  Store(std::string path, mode_t mode, const std::function<std::string()>& firstKeys, ChangeCount& changes);

  bool isWritable() const { return writable_; }

  // These four under the registry's lock:

  bool isCurrent() const { return seen_ == changes_ && !failure_; }
  /// Loads what has changed in the file. See Tree::refresh.
  void refresh(std::optional<ValuePlace> changed = {});
  /// For a file that strangers can damage or lock: the failure is for those alone who want to read there.
  void tryRefresh();
  const Tree& tree() const {
    if (failure_) throw *failure_;
    return tree_;
  }

  /// After a failure that may be damage. An administrator's program puts the file that everybody may write aside, as
  /// NAME-damaged, and makes a new one. Answers whether it can be used now.
  bool repair();

  /// Brings all that has been committed to the disk.
  void flush();

  class Change;

private:
  /// The numbers of the database's file and of its log.
  using Files = std::array<ino_t, 2>;
  /// A connection, and the files that it has found.
  struct Connection {
    Connection(const std::string& path, Database::As as, const Files& files);
    Database database;
    Files files;
  };

  void checkWhole() const;
  Connection& connect(std::optional<Connection>& connection, Database::As as);
  void load(std::optional<ValuePlace> changed);
  void loadFrom(Connection& connection, std::optional<ValuePlace> changed = {});
  void loadAnew(Database::As as);
  void noteRead(uint64_t changes);
  Database& writer();
  Transaction begin();

  std::string path_;
  const mode_t mode_;
  const std::function<std::string()> firstKeys_;
  const Database::As as_;
  ChangeCount& changes_;
  bool writable_;
  static constexpr uint64_t kNone = ~uint64_t{0};
  uint64_t seen_ = kNone;                   // the tree holds the changes up to this one
  std::optional<RegistryFailure> failure_;  // of the last look
  std::chrono::steady_clock::time_point nextTry_;
  std::optional<Connection> reader_;
  Tree tree_;
  Files loaded_{};       // what the tree belongs to
  std::mutex changing_;  // guards the two below
  std::chrono::steady_clock::time_point nextChange_;
  std::optional<Connection> writer_;  // of its own, so that who waits for the file stops no reader
};

/// The right to change a file, which one thread of all processes has at a time.
class Store::Change {
public:
  explicit Change(Store& store);

  /// Brings the store's tree up to date, under the registry's lock.
  void refresh();

  int64_t addKey(int64_t parent, std::string_view name, int64_t opened = 0);
  /// With what it has inside.
  void removeKey(int64_t id);
  /// Another key, in "open", takes the place of this one.
  void replaceKey(int64_t id, int64_t opened);

  /// Answers its row.
  int64_t addValue(int64_t key, std::string_view name, DWORD type, std::string_view data);
  /// It keeps its place in the order.
  void changeValue(int64_t row, DWORD type, std::string_view data);
  void removeValue(int64_t row);

  /// Everybody sees the change when this returns.
  void commit();

private:
  Store& store_;
  std::unique_lock<std::mutex> lock_;
  Database& file_;
  Transaction transaction_;
};

}  // namespace platform
