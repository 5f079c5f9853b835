#include "platform/registry/Store.h"

#include <fcntl.h>
#include <unistd.h>

#include "platform/files/NewFile.h"
#include "platform/laws/Root.h"
#include "platform/registry/Schema.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

void makeStore(const std::string& path, mode_t mode, const char* firstKeys) {
  makeFile(path, mode, [&](const std::string& draft) {
    inheritOwner(draft);
    Database fresh(draft, Database::As::kDraft);
    fresh.run("PRAGMA synchronous = OFF");  // the whole file goes to the disk at the end
    fresh.run(kSchema);
    fresh.run(firstKeys);
  });
}

bool isAllowed(const std::string& path, int access) {
  return faccessat(AT_FDCWD, path.c_str(), access, AT_EACCESS) == 0;
}

}  // namespace

Store::Store(std::string path, mode_t mode, const char* firstKeys, ChangeCount& changes)
    : path_(std::move(path)), changes_(changes) {
  if (!isAllowed(path_, F_OK)) makeStore(path_, mode, firstKeys);
  writable_ = isAllowed(path_, W_OK);
}

void Store::refresh() {
  uint64_t changes = changes_;
  try {
    if (!reader_) reader_.emplace(path_);
    tree_.refresh(*reader_);
  } catch (const RegistryFailure&) {
    if (writable_ || isAllowed(path_ + "-wal", F_OK)) throw;
    changes = refreshFromStill();
  }
  seen_ = changes;
}

// The sqlite3 shell takes the log of a file away when it is the last to close it. Who may not write the file
// cannot begin another log, but the file itself is complete until somebody does.
uint64_t Store::refreshFromStill() {
  reader_.reset();
  for (;;) {
    uint64_t changes = changes_;
    Database still(path_, Database::As::kStill);
    tree_ = Tree();
    tree_.refresh(still);
    if (changes == changes_) return changes;
  }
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

void Store::Change::addValue(int64_t key, std::string_view name, DWORD type, std::string_view data) {
  file_("INSERT INTO entries (key, name, type, data) VALUES (?, ?, ?, ?)")
      .with(key, toUtf8(name), int64_t{type}, toStored(type, data))
      .run();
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
