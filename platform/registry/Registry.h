#pragma once
// The registry of the computer: one tree for all its processes and users, in files of one form.
//
//   registry/machine         0644   the tree; administrators change it
//   registry/open/open       0666   the subtrees that everybody may change
//   registry/changes         0666   a counter for each of them, mapped by all
//   registry/users/user-UID  0600   HKEY_CURRENT_USER, from its first use on; counted with "open"
//
// Each process reads from a copy in its memory. Every change raises its file's counter; a read compares that
// with the number that the copy belongs to and loads what has changed only when they differ. An administrator's program
// makes the counters. Until then each process has its own, and finds what others change once a second.
//
// Locks, in this order: the change of "machine", the change of "open", the lock of the copy.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/Descriptor.h"
#include "platform/base/SharedPage.h"
#include "platform/include/winreg.h"
#include "platform/registry/ReadersLock.h"
#include "platform/registry/Store.h"

namespace platform {

/// Names a key for ever: no other one gets its id.
struct KeyId {
  Store* store;
  int64_t id;

  bool operator==(const KeyId&) const = default;
};

struct ChangeCounts {
  ChangeCount machine, open;
};

/// Whatever goes wrong is thrown as a RegistryFailure with its code: 1018 for a key that is gone, 5 for a
/// change that this user may not make.
class Registry {
public:
  static Registry& instance();
  Registry();

  KeyId localMachine() { return {&machine_, Tree::kRoot}; }
  KeyId classesRoot();
  KeyId currentUser();

  /// Answers what `use` answers for the key as it is now. `use` runs under the lock: it only looks.
  template <class Use>
  auto read(KeyId id, Use use) {
    return look([&] { return use(*contents(place(id)).key); });
  }

  /// Answers 2 when there is no such key; that happens all the time.
  LONG open(KeyId from, std::string_view path, bool toChange, KeyId& found);
  /// Makes the keys of the path that do not exist, for Everyone to change when asked to. False when there was
  /// nothing to make.
  bool create(KeyId from, std::string_view path, bool toChange, bool forEveryone, KeyId& result);
  void remove(KeyId from, std::string_view path);
  void openToEveryone(KeyId id);
  /// Takes that back: whoever may change the key above it changes this one, with all that is in it.
  void closeAgain(KeyId id);

  void setValue(KeyId id, std::string_view name, DWORD type, std::string_view data);
  void removeValue(KeyId id, std::string_view name);

  /// After a failure that may be damage; answers whether the call is worth another try.
  bool repair();

  /// Brings what has been changed to the disk.
  void flush(KeyId id);

private:
  explicit Registry(const std::string& folder);
  std::string firstOpenKeys();

  /// A key in a copy, while the lock is held.
  struct Place {
    Store* store;
    const Key* key;
  };
  /// The right to change the file of a key, and the key there.
  struct Change {
    Store::Change file;
    KeyId key;
  };

  template <class Use>
  auto look(Use use) {
    {
      auto reading = lock_.read();
      if (machine_.isCurrent() && open_.isCurrent() && (!user_ || user_->isCurrent())) return use();
    }
    std::scoped_lock alone(lock_);
    refresh();
    return use();
  }
  void refresh();
  void lookForHandEdits();

  Place place(KeyId id);
  Place contents(Place at);
  KeyId home(KeyId id);
  Place walk(Place at, std::string_view& path);
  std::string fullPath(KeyId id);

  Store::Change beginChange(Store& store);
  Change beginChange(KeyId id);
  void commitValue(Change& change, int64_t row);
  int64_t addOpened(Change& change, std::string_view path);
  int64_t findLost(KeyId parent, std::string_view path);

  const Descriptor changesFile_;
  const SharedPage<ChangeCounts> sharedChanges_;
  ChangeCounts ownChanges_{};
  ChangeCounts& changes_ = sharedChanges_ ? *sharedChanges_ : ownChanges_;
  ReadersLock lock_;  // guards the trees of all, and whether there is a user's
  Store machine_;
  Store open_;
  std::optional<Store> user_;
  std::atomic<time_t> lastLook_ = 0;
};

/// A handle for a key that has no place in the tree, such as a device's: it can be read like any other, and
/// every change is refused with 5. Null with the last error when there is no handle left.
HKEY publishKey(std::shared_ptr<const Key> key);

/// What SetSecurityInfo does to a key: everyone may change it, with all that is and will be below it. A
/// user's own keys stay his. Answers a code.
LONG openToEveryone(HKEY key);
LONG closeAgain(HKEY key);

}  // namespace platform
