#include "platform/registry/Store.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <thread>
#include <utility>

#include "platform/base/FileLock.h"
#include "platform/base/Root.h"
#include "platform/files/NewFile.h"
#include "platform/registry/Schema.h"
#include "platform/text/CodePage.h"

namespace platform {

using std::chrono::steady_clock;
using namespace std::chrono_literals;

namespace {

// What lies beside a file that somebody has deleted would go into the new one.
void makeStore(const std::string& path, mode_t mode, const std::string& firstKeys) {
  FolderLock alone("registry/");
  if (access(path.c_str(), F_OK) == 0) return;
  for (const char* suffix : {"-wal", "-shm"}) unlink((path + suffix).c_str());
  makeFile(path, mode, [&](const std::string& draft) {
    inheritOwner(draft);
    Database fresh(draft, Database::As::kDraft);
    fresh.run("PRAGMA synchronous = OFF");  // the whole file goes to the disk at the end
    fresh.run(kSchema);
    fresh.run(kTriggers);
    fresh.run(firstKeys.c_str());
  });
}

/// The same for one connection alone.
std::string makeTemporary(std::string triggers) {
  constexpr std::string_view kCreate = "CREATE ", kTemporary = "TEMP ";
  for (size_t at = 0; (at = triggers.find(kCreate, at)) != triggers.npos; at += kTemporary.size())
    triggers.insert(at += kCreate.size(), kTemporary);
  return triggers;
}

// The longer a failure has taken, the later is the next try.
steady_clock::time_point restAfter(steady_clock::time_point start) {
  const auto end = steady_clock::now();
  return end + 10 * (end - start);
}

bool isAllowed(const std::string& path, int access) {
  return faccessat(AT_FDCWD, path.c_str(), access, AT_EACCESS) == 0;
}

}  // namespace

Store::Store(std::string path, mode_t mode, const std::function<std::string()>& firstKeys,
             ChangeCount& changes)
    : path_(std::move(path)),
      mode_(mode),
      firstKeys_(firstKeys),
      as_(mode == kForAdministrators ? Database::As::kShared : Database::As::kOpen),
      changes_(changes) {
  if (!isAllowed(path_, F_OK)) makeStore(path_, mode, firstKeys());
  writable_ = isAllowed(path_, W_OK);
}

// Whoever may only read is refused now and then, while a writer begins the log anew. It is over after some
// 0.3 ms, but SQLite may hold on to it: then only another connection helps.
void Store::refresh(std::optional<ValuePlace> changed) {
  for (auto end = steady_clock::now() + 10s;; std::this_thread::sleep_for(300us)) {
    try {
      load(changed);
      return;
    } catch (const RegistryFailure&) {
      reader_.reset();
      loaded_ = {};
      if (writable_ || steady_clock::now() > end) throw;
    }
  }
}

void Store::tryRefresh() {
  const auto start = steady_clock::now();
  if (failure_ && start < nextTry_) return;
  try {
    refresh();
  } catch (const RegistryFailure& failure) {
    failure_ = failure;
    nextTry_ = restAfter(start);
  }
}

// Whoever damages the file that everybody may write takes away what is in it, and not the use of it for good.
bool Store::repair() {
  if (mode_ != kForEveryone || !isAdministrator()) return false;
  {
    FolderLock alone("registry/");
    try {
      checkWhole();
      return true;  // somebody else was faster
    } catch (const RegistryFailure& failure) {
      if (!failure.isDamage) return false;
    }
    const std::string aside = path_ + "-damaged";
    if (rename(path_.c_str(), aside.c_str()) != 0 && unlink(path_.c_str()) != 0) return false;
  }
  makeStore(path_, mode_, firstKeys_());
  return true;
}

// With the right to write: while others write, a reader may find damage where there is none.
void Store::checkWhole() const {
  Database file(path_, Database::As::kOpenToRead);
  Transaction alone(file, "BEGIN IMMEDIATE");
  Tree().refresh(file);
  file("INSERT INTO keys (parent, name, opened) VALUES (1, '', 0)").run();
  file("INSERT INTO entries (key, name, type, data) VALUES (?, '', 1, '')").with(file.lastRow()).run();
}

// The sqlite3 shell takes the log of a file away when it is the last to close it. Who may not write the file
// cannot begin another log, but the file itself is complete until somebody does.
void Store::load(std::optional<ValuePlace> changed) {
  uint64_t changes = changes_;
  seen_ = kNone;
  bool isStill = !writable_ && !isAllowed(path_ + "-wal", F_OK);
  if (isStill) {
    loadAnew(Database::As::kStill);
    if (changes != changes_) throw RegistryFailure();
  } else if (as_ == Database::As::kShared) {
    Transaction snapshot(connect(reader_, as_).database, "BEGIN");
    loadFrom(*reader_, changed);
  } else {
    try {
      Transaction snapshot(connect(reader_, Database::As::kOpenToRead).database, "BEGIN");
      loadFrom(*reader_, changed);
    } catch (const RegistryFailure& first) {
      reader_.reset();
      try {
        loadAnew(Database::As::kAlone);
      } catch (RegistryFailure& failure) {
        failure.isDamage |= first.isDamage;
        throw;
      }
    }
  }
  noteRead(changes);
}

void Store::loadFrom(Connection& connection, std::optional<ValuePlace> changed) {
  if (std::exchange(loaded_, connection.files) != connection.files) tree_ = Tree();
  tree_.refresh(connection.database, changed);
}

void Store::loadAnew(Database::As as) {
  loaded_ = {};
  Connection file(path_, as, {});
  Transaction snapshot(file.database, "BEGIN");
  tree_ = Tree();
  loadFrom(file);
}

void Store::noteRead(uint64_t changes) {
  seen_ = changes;
  failure_.reset();
}

// Everybody can delete the open file, and its log. When there is a new one in its place, that one counts.
Store::Connection& Store::connect(std::optional<Connection>& connection, Database::As as) {
  Files files = connection ? connection->files : Files{};
  for (size_t i = 0; const char* suffix : {"", "-wal"}) {
    struct stat found;
    if (stat((path_ + suffix).c_str(), &found) == 0) files[i] = found.st_ino;
    ++i;
  }
  if (connection && connection->files == files) return *connection;
  connection.reset();
  return connection.emplace(path_, as, files);
}

Store::Connection::Connection(const std::string& path, Database::As as, const Files& files)
    : database(path, as), files(files) {
  if (as == Database::As::kOpen) database.run(makeTemporary(kTriggers).c_str());
}

Database& Store::writer() {
  return connect(writer_, as_).database;
}

void Store::flush() {
  std::scoped_lock lock(changing_);
  writer().flush();
}

Store::Change::Change(Store& store)
    : store_(store), lock_(store.changing_), file_(store.writer()), transaction_(store.begin()) {}

// A stranger who keeps the open file locked stops its writers once in a while, and not all the time.
Transaction Store::begin() {
  const auto start = steady_clock::now();
  if (start < nextChange_) throw RegistryFailure();
  try {
    return Transaction(writer_->database, "BEGIN IMMEDIATE");
  } catch (const RegistryFailure&) {
    if (as_ == Database::As::kOpen) nextChange_ = restAfter(start);
    throw;
  }
}

// Not through the reader: when the file's index is lost in this moment, only who holds this right can restore it.
void Store::Change::refresh() {
  const uint64_t changes = store_.changes_;
  store_.seen_ = kNone;
  store_.loadFrom(*store_.writer_);
  store_.noteRead(changes);
}

int64_t Store::Change::addKey(int64_t parent, std::string_view name, int64_t opened) {
  file_("INSERT INTO keys (parent, name, opened) VALUES (?, ?, ?)").with(parent, toUtf8(name), opened).run();
  return file_.lastRow();
}
void Store::Change::removeKey(int64_t id) {
  file_("DELETE FROM keys WHERE id = ?").with(id).run();
}
void Store::Change::replaceKey(int64_t id, int64_t opened) {
  file_("DELETE FROM entries WHERE key = ?").with(id).run();
  file_("UPDATE keys SET opened = ? WHERE id = ?").with(opened, id).run();
}

int64_t Store::Change::addValue(int64_t key, std::string_view name, DWORD type, std::string_view data) {
  file_("INSERT INTO entries (key, name, type, data) VALUES (?, ?, ?, ?)")
      .with(key, toUtf8(name), int64_t{type}, toStored(type, data))
      .run();
  return file_.lastRow();
}
void Store::Change::changeValue(int64_t row, DWORD type, std::string_view data) {
  file_("UPDATE entries SET type = ?, data = ? WHERE id = ?")
      .with(int64_t{type}, toStored(type, data), row)
      .run();
}
void Store::Change::removeValue(int64_t row) {
  file_("DELETE FROM entries WHERE id = ?").with(row).run();
}

void Store::Change::commit() {
  transaction_.commit();
  ++store_.changes_;
}

}  // namespace platform
