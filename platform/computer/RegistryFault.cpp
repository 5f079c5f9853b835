#include "platform/computer/RegistryFault.h"

#include <sqlite3.h>
#include <unistd.h>

#include <filesystem>
#include <memory>
#include <stdexcept>

#include "platform/computer/Computer.h"

namespace platform {
namespace {

void change(const std::string& command) {
  constexpr int kPatience = 60000;
  // This person's own part is there from its first use on.
  const std::string user = "registry/users/user-" + std::to_string(geteuid());
  for (const std::string& store :
       {std::string("registry/machine"), std::string("registry/open/open"), user}) {
    if (store == user && !std::filesystem::exists(Computer::own().root() / store)) continue;
    sqlite3* file = nullptr;
    int code =
        sqlite3_open_v2((Computer::own().root() / store).c_str(), &file, SQLITE_OPEN_READWRITE, nullptr);
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> opened(file, sqlite3_close);
    if (code != SQLITE_OK || sqlite3_busy_timeout(file, kPatience) != SQLITE_OK ||
        sqlite3_exec(file, command.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
      throw std::runtime_error(store + ": " + sqlite3_errmsg(file));
  }
}

}  // namespace

// There can be only one of that name, and it stands at the root. A trigger would not run in a file that everybody may
// write.
RegistryFault::RegistryFault(std::string name) : name_(std::move(name)) {
  change("CREATE UNIQUE INDEX 'refuses " + name_ + "' ON entries (name) WHERE name = '" + name_ +
         "'; INSERT OR IGNORE INTO entries (key, name, type, data) VALUES (1, '" + name_ + "', 1, '')");
}

RegistryFault::~RegistryFault() {
  change("DROP INDEX IF EXISTS 'refuses " + name_ + "'; DELETE FROM entries WHERE key = 1 AND name = '" +
         name_ + "'");
}

}  // namespace platform
