#pragma once
#include <sys/types.h>

#include <atomic>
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

  // These three under the registry's lock:

  bool isCurrent() const { return seen_ == changes_; }
  /// Loads what has changed in the file. See Tree::refresh.
  void refresh(std::optional<ValuePlace> changed = {});
  const Tree& tree() const { return tree_; }

  /// Brings all that has been committed to the disk.
  void flush();

  class Change;

private:
  void load(std::optional<ValuePlace> changed);
  Database& writer();

  std::string path_;
  ChangeCount& changes_;
  bool writable_;
  uint64_t seen_ = ~uint64_t{0};  // the tree holds the changes up to this one
  std::optional<Database> reader_;
  Tree tree_;
  std::mutex changing_;             // guards writer_
  std::optional<Database> writer_;  // of its own, so that who waits for the file stops no reader
};

/// The right to change a file, which one thread of all processes has at a time.
class Store::Change {
public:
  explicit Change(Store& store);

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
  std::unique_lock<std::mutex> lock_;
  Database& file_;
  ChangeCount& changes_;
  Transaction transaction_;
};

}  // namespace platform
