#include "platform/registry/Store.h"

#include <fcntl.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "platform/base/Root.h"
#include "platform/files/NewFile.h"
#include "platform/registry/Schema.h"
#include "platform/text/CodePage.h"

namespace platform {

using std::chrono::steady_clock;
using namespace std::chrono_literals;

namespace {

void makeStore(const std::string& path, mode_t mode, const std::string& firstKeys) {
  makeFile(path, mode, [&](const std::string& draft) {
    inheritOwner(draft);
    Database fresh(draft, Database::As::kDraft);
    fresh.run("PRAGMA synchronous = OFF");  // the whole file goes to the disk at the end
    fresh.run(kSchema);
    fresh.run(firstKeys.c_str());
  });
}

bool isAllowed(const std::string& path, int access) {
  return faccessat(AT_FDCWD, path.c_str(), access, AT_EACCESS) == 0;
}

}  // namespace

Store::Store(std::string path, mode_t mode, const std::function<std::string()>& firstKeys,
             ChangeCount& changes)
    : path_(std::move(path)), changes_(changes) {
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
      if (writable_ || steady_clock::now() > end) throw;
    }
  }
}

// The sqlite3 shell takes the log of a file away when it is the last to close it. Who may not write the file
// cannot begin another log, but the file itself is complete until somebody does.
void Store::load(std::optional<ValuePlace> changed) {
  uint64_t changes = changes_;
  bool isStill = !writable_ && !isAllowed(path_ + "-wal", F_OK);
  if (isStill) {
    Database still(path_, Database::As::kStill);
    tree_ = Tree();
    tree_.refresh(still);
    if (changes != changes_) throw RegistryFailure();
  } else {
    if (!reader_) reader_.emplace(path_);
    tree_.refresh(*reader_, changed);
  }
  seen_ = changes;
}

Database& Store::writer() {
  if (!writer_) writer_.emplace(path_);
  return *writer_;
}

void Store::flush() {
  std::scoped_lock lock(changing_);
  writer().flush();
}

Store::Change::Change(Store& store)
    : lock_(store.changing_),
      file_(store.writer()),
      changes_(store.changes_),
      transaction_(file_, "BEGIN IMMEDIATE") {}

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
  ++changes_;
}

}  // namespace platform
