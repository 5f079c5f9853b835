#include "platform/registry/Database.h"

#include <sqlite3.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <functional>
#include <set>

#include "platform/base/FileLock.h"
#include "platform/registry/OpenFile.h"
#include "platform/registry/ReadableFile.h"

namespace platform {
namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr char kOpenLock[] = "registry-open";

// SQLite's own waits grow to 100 ms, which is for ever beside writes of 50 µs.
int waitForOthers(void* given, int times) {
  auto& patience = *static_cast<Patience*>(given);
  if (times == 0) patience.begin = Clock::now();
  usleep(std::min(100 * (times + 1), 1000));
  if (Clock::now() - patience.begin < patience.length) return true;
  if (patience.isWithStrangers) OwnLock(kOpenLock).beginPause();
  return false;
}

std::string toUri(const std::string& path) {
  std::string uri = "file:";
  for (char c : path) uri += c == '%' ? "%25" : c == '?' ? "%3f" : c == '#' ? "%23" : std::string(1, c);
  return uri;
}

/// A table that is missing or refuses a row, too. SQLite tells of a full disk only when a change is committed.
RegistryFailure failureOf(int result) {
  constexpr int kDamage[] = {SQLITE_ERROR,      SQLITE_CORRUPT,  SQLITE_NOTADB,
                             SQLITE_CONSTRAINT, SQLITE_MISMATCH, SQLITE_FULL};
  return {.isDamage = std::ranges::find(kDamage, result & 0xFF) != std::end(kDamage)};
}

void check(int result) {
  if (result != SQLITE_OK) throw failureOf(result);
}

}  // namespace

Statement::~Statement() {
  sqlite3_finalize(prepared_);
}

void Statement::reset() {
  sqlite3_reset(prepared_);
}

bool Statement::next() {
  int result = sqlite3_step(prepared_);
  if (result == SQLITE_ROW) return true;
  reset();
  if (result != SQLITE_DONE) throw failureOf(result);
  return false;
}

bool Statement::isNumber(int column) const {
  return sqlite3_column_type(prepared_, column) == SQLITE_INTEGER;
}
bool Statement::isText(int column) const {
  return sqlite3_column_type(prepared_, column) == SQLITE_TEXT;
}
int64_t Statement::number(int column) const {
  return sqlite3_column_int64(prepared_, column);
}
std::string_view Statement::bytes(int column) const {
  const void* start = sqlite3_column_blob(prepared_, column);
  return {static_cast<const char*>(start), static_cast<size_t>(sqlite3_column_bytes(prepared_, column))};
}

void Statement::bind(int place, int64_t number) {
  sqlite3_bind_int64(prepared_, place, number);
}
void Statement::bind(int place, std::string_view text) {
  sqlite3_bind_text64(prepared_, place, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
}
void Statement::bind(int place, Blob blob) {
  sqlite3_bind_blob64(prepared_, place, blob.bytes.data(), blob.bytes.size(), SQLITE_TRANSIENT);
}

Database::Database(const std::string& path, As as) {
  std::string name = toUri(path) + (as == As::kStill ? "?immutable=1" : as == As::kAlone ? "?alone=1" : "");
  const bool isToRead = as == As::kOpenToRead || as == As::kAlone;
  constexpr int kFlags =
      SQLITE_OPEN_READWRITE | SQLITE_OPEN_URI | SQLITE_OPEN_NOMUTEX | SQLITE_OPEN_EXRESCODE;
  try {
    const bool isAmongStrangers = isToRead || as == As::kOpen || as == As::kDraft;
    const char* way = isAmongStrangers    ? wayOfOpenFiles(isToRead)
                      : as == As::kShared ? wayOfReadableFiles()
                                          : nullptr;
    check(sqlite3_open_v2(name.c_str(), &connection_, kFlags, way));
    if (as == As::kOpenToRead)
      patience_ = {.length = OwnLock(kOpenLock).isPause() ? 10ms : 2s, .isWithStrangers = true};
    if (as == As::kAlone) patience_.length = 10ms;
    sqlite3_busy_handler(connection_, waitForOthers, &patience_);
    // The last to close a file would take its log away, and who may not write the file can then not read it.
    int keepsLog = as != As::kDraft;
    check(sqlite3_file_control(connection_, nullptr, SQLITE_FCNTL_PERSIST_WAL, &keepsLog));
    // Everybody can write some of the files, so their schema and pages are not to be trusted.
    check(sqlite3_db_config(connection_, SQLITE_DBCONFIG_DEFENSIVE, 1, nullptr));
    run("PRAGMA trusted_schema = OFF; PRAGMA cell_size_check = ON; PRAGMA foreign_keys = ON;"
        "PRAGMA synchronous = NORMAL");
    if (as != As::kShared && as != As::kDraft) runNothingOfTheirs();
  } catch (RegistryFailure&) {
    statements_.clear();
    sqlite3_close(connection_);
    throw;
  }
}

// A view, a trigger or an expression in a table may never end. Temporary triggers still run, and they count with max().
void Database::runNothingOfTheirs() {
  for (int theirs : {SQLITE_DBCONFIG_ENABLE_VIEW, SQLITE_DBCONFIG_ENABLE_TRIGGER})
    check(sqlite3_db_config(connection_, theirs, 0, nullptr));
  sqlite3_drop_modules(connection_, nullptr);
  run("PRAGMA ignore_check_constraints = ON; PRAGMA temp_store = MEMORY");
  std::set<std::string, std::less<>> functions;
  for (auto& function = (*this)("PRAGMA function_list"); function.next();)
    functions.emplace(function.bytes(0));
  functions.erase("max");
  auto refuse = [](sqlite3_context* call, int, sqlite3_value**) { sqlite3_result_null(call); };
  for (const std::string& name : functions)
    check(sqlite3_create_function(connection_, name.c_str(), -1, SQLITE_UTF8 | SQLITE_DIRECTONLY, nullptr,
                                  refuse, nullptr, nullptr));
}

Database::~Database() {
  statements_.clear();
  sqlite3_close(connection_);
}

Statement& Database::operator()(const char* sql) {
  auto& statement = statements_[sql];
  if (!statement) {
    sqlite3_stmt* prepared;
    check(sqlite3_prepare_v3(connection_, sql, -1, SQLITE_PREPARE_PERSISTENT, &prepared, nullptr));
    statement = std::make_unique<Statement>(prepared);
  }
  return *statement;
}

void Database::run(const char* script) {
  check(sqlite3_exec(connection_, script, nullptr, nullptr, nullptr));
}

int64_t Database::lastRow() const {
  return sqlite3_last_insert_rowid(connection_);
}

void Database::flush() {
  auto checkpoint = [this] {
    return sqlite3_wal_checkpoint_v2(connection_, nullptr, SQLITE_CHECKPOINT_FULL, nullptr, nullptr);
  };
  // SQLite waits for everybody here but for another process that does the same.
  int result = checkpoint();
  for (int times = 0; result == SQLITE_BUSY && waitForOthers(&patience_, times); ++times)
    result = checkpoint();
  check(result);
}

Transaction::~Transaction() {
  if (!file_) return;
  try {
    (*file_)("ROLLBACK").run();
  } catch (RegistryFailure&) {
    // SQLite has taken everything back by itself, as it does when the disk is full.
  }
}

void Transaction::commit() {
  (*file_)("COMMIT").run();
  file_ = nullptr;
}

}  // namespace platform
