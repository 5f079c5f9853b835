#include "platform/computer/RegistryFault.h"

#include <sqlite3.h>

#include <stdexcept>

#include "platform/computer/Computer.h"

namespace platform {

void refuseRegistryValue(const std::string& name) {
  constexpr int kPatience = 60000;
  const std::string trigger = "CREATE TRIGGER 'refuses " + name +
                              "' BEFORE INSERT ON entries WHEN new.name = '" + name +
                              "' BEGIN SELECT raise(ABORT, 'refused'); END";
  for (const char* store : {"registry/machine", "registry/open/open"}) {
    sqlite3* file = nullptr;
    int code =
        sqlite3_open_v2((Computer::own().root() / store).c_str(), &file, SQLITE_OPEN_READWRITE, nullptr);
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> opened(file, sqlite3_close);
    if (code != SQLITE_OK || sqlite3_busy_timeout(file, kPatience) != SQLITE_OK ||
        sqlite3_exec(file, trigger.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
      throw std::runtime_error(std::string(store) + ": " + sqlite3_errmsg(file));
  }
}

}  // namespace platform
