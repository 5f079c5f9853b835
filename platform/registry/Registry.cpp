#include "platform/registry/Registry.h"

#include <fcntl.h>
#include <sys/stat.h>

#include <cstdio>
#include <vector>

#include "platform/base/Immortal.h"
#include "platform/base/Root.h"
#include "platform/files/NewFile.h"
#include "platform/registry/Schema.h"
#include "platform/shell/ShellFolders.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

constexpr size_t kLongestName = 255;

// Everybody makes names in there, links and pipes too, and can empty the file. SQLite opens only files, and an
// administrator takes away what is none.
const std::string& makeOpenFolder(const std::string& folder) {
  // No sticky bit: with it SQLite could not open the files of other users. The mode is set each time, for a
  // process may have been killed after it made the folder.
  mkdir(folder.c_str(), 0777);
  chmod(folder.c_str(), 0777);
  for (const char* name : {"/open", "/open-wal", "/open-shm"}) {
    std::string path = folder + name;
    struct stat found;
    if (!isAdministrator() || lstat(path.c_str(), &found) != 0) continue;
    const bool isEmptied = found.st_size == 0 && path.ends_with("/open");
    if (!S_ISREG(found.st_mode) || isEmptied) remove(path.c_str());
  }
  return folder;
}

Descriptor openChanges(const std::string& path) {
  auto open = [&] { return Descriptor(::open(path.c_str(), O_RDWR | O_NOFOLLOW | O_CLOEXEC)); };
  Descriptor file = open();
  if (file || !isAdministrator()) return file;
  makeFile(path, kForEveryone, [](const std::string& draft) {
    if (truncate(draft.c_str(), kSharedPageSize) != 0) throw RegistryFailure();
  });
  return open();
}

// Everybody may put his file there, and nobody take another's away. Only an administrator can make the folder.
void makeUsersFolder(const std::string& folder) {
  constexpr mode_t kMode = 0777 | S_ISVTX;
  mkdir(folder.c_str(), kMode);
  chmod(folder.c_str(), kMode);
}

// Another user may have been first with the name, to say what this one's programs read.
bool isPlanted(const std::string& path) {
  for (const char* suffix : {"", "-wal", "-shm"}) {
    struct stat file;
    if (lstat((path + suffix).c_str(), &file) != 0) continue;
    if (!isTrusted(file.st_uid)) return true;
  }
  return false;
}

// Takes the first name off a path; empty at its end.
std::string_view takeName(std::string_view& path) {
  path.remove_prefix(std::min(path.size(), path.find_first_not_of('\\')));
  auto name = path.substr(0, path.find('\\'));
  path.remove_prefix(name.size());
  return name;
}

// Each name of the path in the one before it; the last one's id.
int64_t addKeys(Store::Change& file, int64_t parent, std::string_view path) {
  for (std::string_view name; !(name = takeName(path)).empty();) parent = file.addKey(parent, name);
  return parent;
}

std::string firstMachineKeys() {
  return kMachineKeys + makeShellFolders(true, kMachineShellFolders);
}
std::string firstUserKeys() {
  return kUserKeys + makeShellFolders(false, kUserShellFolders);
}

std::string quote(std::string_view text) {
  std::string quoted = "'";
  for (char c : text) quoted.append(c == '\'' ? 2 : 1, c);
  return quoted + '\'';
}

using Replacements = std::vector<std::pair<int64_t, int64_t>>;

void copy(const Key& key, std::string_view name, Store::Change& to, int64_t parent, Replacements& done) {
  int64_t id = to.addKey(parent, name, key.opened);
  if (key.opened) return;
  done.emplace_back(key.id, id);
  for (const Value& value : key.values) to.addValue(id, value.name, value.type, value.data);
  for (const Key* child : key.keys) copy(*child, child->name, to, id, done);
}

// From "open", where strangers write. A key there that claims to be opened itself would lead back to them, and the keys
// may stand in each other a million deep.
void takeBack(const Key& top, Store::Change& to, int64_t place) {
  std::vector<std::pair<const Key*, int64_t>> found{{&top, place}};
  while (!found.empty()) {
    const auto [key, id] = found.back();
    found.pop_back();
    for (const Value& value : key->values) to.addValue(id, value.name, value.type, value.data);
    for (const Key* child : key->keys) found.emplace_back(child, to.addKey(id, child->name));
  }
}

}  // namespace

Registry& Registry::instance() {
  return immortal<Registry>();
}

Registry::Registry() : Registry(root() + "/registry") {}

Registry::Registry(const std::string& folder)
    : changesFile_(openChanges(folder + "/changes")),
      sharedChanges_(changesFile_ ? sharePage<ChangeCounts>(changesFile_) : nullptr),
      machine_(folder + "/machine", kForAdministrators, firstMachineKeys, changes_.machine),
      open_(
          makeOpenFolder(folder + "/open") + "/open", kForEveryone, [this] { return firstOpenKeys(); },
          changes_.open) {
  makeUsersFolder(folder + "/users");
}

// Somebody may have deleted or damaged the file. What "machine" names there is everybody's again, and empty.
std::string Registry::firstOpenKeys() {
  std::scoped_lock alone(lock_);
  machine_.refresh();
  std::string script = kOpenKeys;
  std::vector<std::pair<const Key*, std::string>> rest{
      {machine_.tree().find(Tree::kRoot), "HKEY_LOCAL_MACHINE"}};
  while (!rest.empty()) {
    const auto [key, path] = std::move(rest.back());
    rest.pop_back();
    if (key->opened)
      script += "INSERT INTO keys (id, parent, name) VALUES (" + std::to_string(key->opened) + ", 1, " +
                quote(toUtf8(path)) + ");";
    else
      for (const Key* child : key->keys) rest.emplace_back(child, path + '\\' + child->name);
  }
  return script;
}

KeyId Registry::classesRoot() {
  return {&machine_, kClassesKey};
}

KeyId Registry::currentUser() {
  if (auto reading = lock_.read(); user_) return {&*user_, Tree::kRoot};
  std::scoped_lock alone(lock_);
  if (!user_) {
    std::string path = root() + "/registry/users/user-" + std::to_string(geteuid());
    if (isPlanted(path) || isProfilePlanted()) throw RegistryFailure{ERROR_ACCESS_DENIED};
    user_.emplace(path, kForItsCreator, firstUserKeys, changes_.open);
  }
  return {&*user_, Tree::kRoot};
}

// "machine" first: the key in "open" that takes the place of another is there before anything names it.
void Registry::refresh() {
  if (!machine_.isCurrent()) machine_.refresh();
  if (!open_.isCurrent()) open_.tryRefresh();
  if (user_ && !user_->isCurrent()) user_->tryRefresh();
}

// Changes with the sqlite3 shell do not raise the counter, nor do those of a process that was killed just
// after them. Every process finds them when it opens a key, within a second.
void Registry::lookForHandEdits() {
  timespec now;
  clock_gettime(CLOCK_MONOTONIC_COARSE, &now);
  if (lastLook_ == now.tv_sec || lastLook_.exchange(now.tv_sec) == now.tv_sec) return;
  std::scoped_lock alone(lock_);
  machine_.refresh();
  open_.tryRefresh();
  if (user_) user_->tryRefresh();
}

Registry::Place Registry::place(KeyId id) {
  Place at{id.store, id.store->tree().find(id.id)};
  if (!contents(at).key) throw RegistryFailure{ERROR_KEY_DELETED};
  return at;
}

// A key may have been replaced by one in "open": that one's values and sub keys are the ones that count.
Registry::Place Registry::contents(Place at) {
  return at.key && at.key->opened ? Place{&open_, open_.tree().find(at.key->opened)} : at;
}

// The file where they are, and the key's id there.
KeyId Registry::home(KeyId id) {
  return look([&] {
    Place at = contents(place(id));
    return KeyId{at.store, at.key->id};
  });
}

// Follows the path as far as there are keys, and leaves the rest of it.
Registry::Place Registry::walk(Place at, std::string_view& path) {
  for (;;) {
    std::string_view rest = path;
    auto name = takeName(rest);
    if (name.empty()) {
      path = {};
      return at;
    }
    Place inside = contents(at);
    Place next{inside.store, inside.key->findKey(foldCase(name))};
    if (!contents(next).key) return at;
    at = next;
    path = rest;
  }
}

std::string Registry::fullPath(KeyId id) {
  return look([&] {
    std::string path;
    for (const Key* key = place(id).key; key->parent; key = key->parent) path = '\\' + key->name + path;
    return "HKEY_LOCAL_MACHINE" + path;
  });
}

LONG Registry::open(KeyId from, std::string_view path, bool toChange, KeyId& found) {
  lookForHandEdits();
  return look([&]() -> LONG {
    Place at = walk(place(from), path);
    if (!path.empty()) return ERROR_FILE_NOT_FOUND;
    if (toChange && !contents(at).store->isWritable()) return ERROR_ACCESS_DENIED;
    found = {at.store, at.key->id};
    return ERROR_SUCCESS;
  });
}

Store::Change Registry::beginChange(Store& store) {
  if (!store.isWritable()) throw RegistryFailure{ERROR_ACCESS_DENIED};
  Store::Change change(store);
  std::scoped_lock alone(lock_);
  change.refresh();
  return change;
}

Registry::Change Registry::beginChange(KeyId id) {
  for (;;) {
    KeyId key = home(id);
    Change change{beginChange(*key.store), key};
    if (home(id) == key) return change;  // else it has just been opened to Everyone
  }
}

// Everybody can delete "open". What "machine" still names there has lost its contents, and makes room for a new key.
int64_t Registry::findLost(KeyId parent, std::string_view path) {
  return read(parent, [&](const Key& key) {
    const Key* lost = key.findKey(foldCase(takeName(path)));
    return lost ? lost->id : 0;
  });
}

bool Registry::create(KeyId from, std::string_view path, bool toChange, bool forEveryone, KeyId& result) {
  for (std::string_view rest = path, name; !(name = takeName(rest)).empty();)
    if (name.size() > kLongestName) throw RegistryFailure{ERROR_INVALID_PARAMETER};

  auto deepest = [&] {
    return look([&] {
      std::string_view rest = path;
      Place at = walk(place(from), rest);
      return std::pair(KeyId{at.store, at.key->id}, rest);
    });
  };
  for (;;) {
    LONG code = open(from, path, toChange, result);
    if (code == ERROR_SUCCESS) return false;
    if (code != ERROR_FILE_NOT_FOUND) throw RegistryFailure{code};

    auto found = deepest();
    Change change = beginChange(found.first);
    if (deepest() != found) continue;  // somebody else has just made some of it
    if (int64_t lost = findLost(change.key, found.second)) change.file.removeKey(lost);
    if (forEveryone && change.key.store == &machine_) {
      result = {&open_, addOpened(change, found.second)};
    } else {
      result = {change.key.store, addKeys(change.file, change.key.id, found.second)};
    }
    change.file.commit();
    return true;
  }
}

// New keys for Everyone. They are complete in "open" before "machine" names the first: of a process that is
// killed on the way nobody finds anything.
int64_t Registry::addOpened(Change& change, std::string_view path) {
  auto name = takeName(path);
  Store::Change open = beginChange(open_);
  int64_t first = open.addKey(Tree::kRoot, fullPath(change.key) + '\\' + std::string(name));
  int64_t last = addKeys(open, first, path);
  open.commit();
  change.file.addKey(change.key.id, name, first);
  return last;
}

void Registry::openToEveryone(KeyId id) {
  if (home(id).store != &machine_) return;
  Change change = beginChange(id);
  if (change.key.store == &open_) return;
  if (change.key == localMachine()) throw RegistryFailure{ERROR_ACCESS_DENIED};

  std::string path = fullPath(change.key);
  Store::Change open = beginChange(open_);
  Replacements replacements;
  read(change.key, [&](const Key& key) { copy(key, path, open, Tree::kRoot, replacements); });
  open.commit();
  // The old keys stay and name the new ones, for handles that are open.
  for (auto [old, now] : replacements) change.file.replaceKey(old, now);
  change.file.commit();
}

void Registry::closeAgain(KeyId id) {
  auto isClosed = [&] { return id.store != &machine_ || home(id).store == &machine_; };
  if (isClosed()) return;
  Store::Change machine = beginChange(machine_), open = beginChange(open_);
  if (isClosed()) return;
  const int64_t opened = look([&] {
    const Key &closed = *place(id).key, &found = *contents(place(id)).key;
    for (const Key* old : closed.keys) machine.removeKey(old->id);
    machine.replaceKey(id.id, 0);
    takeBack(found, machine, id.id);
    return found.id;
  });
  machine.commit();
  try {
    open.removeKey(opened);
    open.commit();
  } catch (const RegistryFailure&) {
    // Nothing leads there any more.
  }
}

void Registry::remove(KeyId from, std::string_view path) {
  auto find = [&] {
    KeyId found;
    LONG code = open(from, path, false, found);
    if (code != ERROR_SUCCESS) throw RegistryFailure{code};
    return found;
  };
  for (;;) {
    KeyId target = find();
    if (target == from) throw RegistryFailure{ERROR_INVALID_PARAMETER};
    Store::Change change = beginChange(*target.store);
    if (find() != target) continue;  // somebody else has just deleted it and made a new one

    int64_t opened = look([&] { return place(target).key->opened; });
    std::optional<Store::Change> other;
    if (opened && target.store != &open_) other.emplace(beginChange(open_));
    bool isEmpty = read(target, [](const Key& key) { return key.keys.empty(); });
    if (!isEmpty || target == classesRoot()) throw RegistryFailure{ERROR_ACCESS_DENIED};
    change.removeKey(target.id);
    if (opened) (other ? *other : change).removeKey(opened);
    change.commit();
    if (other) other->commit();
    return;
  }
}

void Registry::setValue(KeyId id, std::string_view name, DWORD type, std::string_view data) {
  int64_t row = 0;
  auto isSame = [&](const Key& key) {
    const Value* value = key.findValue(name);
    row = value ? value->row : 0;
    return value && value->type == type && value->data == data;
  };
  if (read(id, isSame)) return;
  Change change = beginChange(id);
  if (read(id, isSame)) return;
  if (row) {
    change.file.changeValue(row, type, data);
  } else {
    row = change.file.addValue(change.key.id, name, type, data);
  }
  commitValue(change, row);
}

// It stands in the file from then on, also when this process cannot read that at once.
void Registry::commitValue(Change& change, int64_t row) {
  change.file.commit();
  std::scoped_lock alone(lock_);
  try {
    change.key.store->refresh(ValuePlace{change.key.id, row});
  } catch (const RegistryFailure&) {
  }
}

void Registry::removeValue(KeyId id, std::string_view name) {
  Change change = beginChange(id);
  int64_t row = read(id, [&](const Key& key) {
    const Value* value = key.findValue(name);
    return value ? value->row : 0;
  });
  if (!row) throw RegistryFailure{ERROR_FILE_NOT_FOUND};
  change.file.removeValue(row);
  commitValue(change, row);
}

bool Registry::repair() {
  if (!open_.repair()) return false;
  std::scoped_lock alone(lock_);
  open_.refresh();
  return true;
}

void Registry::flush(KeyId id) {
  Store* store = home(id).store;
  if (store->isWritable()) store->flush();
}

}  // namespace platform
