#pragma once
// The little of SQLite that the registry's files need.

#include <chrono>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>

#include "platform/include/windef.h"
#include "platform/include/winerror.h"

struct sqlite3;
struct sqlite3_stmt;

namespace platform {

/// What ends a call of the registry, and the code that it answers: here that a file cannot be read or
/// written, also because others keep it locked for 10 s.
struct RegistryFailure {
  LONG code = ERROR_REGISTRY_IO_FAILED;
  bool isDamage = false;  // what stands in the file may be no registry
};

struct Blob {
  std::string_view bytes;
};
using StoredValue = std::variant<int64_t, std::string, Blob>;

/// A prepared statement. Its texts and blobs are valid until the next row.
class Statement {
public:
  explicit Statement(sqlite3_stmt* prepared) : prepared_(prepared) {}
  ~Statement();
  Statement(const Statement&) = delete;
  Statement& operator=(const Statement&) = delete;

  /// Starts it anew with these values for its question marks.
  template <class... Values>
  Statement& with(const Values&... values) {
    reset();
    int place = 0;
    (bind(++place, values), ...);
    return *this;
  }
  /// Goes on to the next row; false at the end, where the statement has done its work.
  bool next();
  void run() {
    while (next()) continue;
  }

  bool isNumber(int column) const;
  bool isText(int column) const;
  int64_t number(int column) const;
  std::string_view bytes(int column) const;

private:
  void reset();
  void bind(int place, int64_t number);
  void bind(int place, std::string_view text);
  void bind(int place, const std::string& text) { bind(place, std::string_view(text)); }
  void bind(int place, Blob blob);
  void bind(int place, const StoredValue& value) {
    std::visit([&](const auto& form) { bind(place, form); }, value);
  }

  sqlite3_stmt* prepared_;
};

/// With others who keep the file locked.
struct Patience {
  std::chrono::steady_clock::duration length = std::chrono::seconds(10);
  std::chrono::steady_clock::time_point begin{};
  bool isWithStrangers = false;  // then in vain only once a minute
};

/// A connection, for one thread at a time. Nothing else in the process may open and close the file: that
/// would drop the locks of SQLite.
class Database {
public:
  enum class As {
    kShared,
    kOpen,        // where strangers make names, and write: nothing that stands in the file runs
    kOpenToRead,  // the same, for who does not wait long: a stranger may keep it locked
    kAlone,       // the same without the index of the log, which takes longer
    kDraft,       // leaves nothing beside it in the end
    kStill,       // is read as it lies, though nobody can lock it
  };

  Database(const std::string& path, As as);
  ~Database();
  Database(const Database&) = delete;
  Database& operator=(const Database&) = delete;

  /// `sql` is a literal: each is prepared once.
  Statement& operator()(const char* sql);
  /// Several statements at once.
  void run(const char* script);
  int64_t lastRow() const;
  /// Brings all changes from the log into the file itself, and both to the disk.
  void flush();

private:
  void runNothingOfTheirs();

  sqlite3* connection_ = nullptr;
  Patience patience_;
  std::map<const char*, std::unique_ptr<Statement>> statements_;
};

/// What has not been committed at its end has never happened.
class Transaction {
public:
  /// BEGIN to read from one state of the file, BEGIN IMMEDIATE to change it.
  Transaction(Database& file, const char* begin) : file_(&file) { file(begin).run(); }
  Transaction(Transaction&& other) noexcept : file_(std::exchange(other.file_, nullptr)) {}
  ~Transaction();

  void commit();

private:
  Database* file_;
};

}  // namespace platform
