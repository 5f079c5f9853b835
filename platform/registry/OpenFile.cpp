#include "platform/registry/OpenFile.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <memory>
#include <new>
#include <string>
#include <string_view>

#include "platform/base/Immortal.h"
#include "platform/registry/LogIndex.h"

namespace platform {
namespace {

template <class Call>
int answer(Call call) {
  try {
    return call();
  } catch (const std::bad_alloc&) {
    return SQLITE_NOMEM;
  }
}

/// What SQLite calls for one open database: the usual functions, but for those that share the index of its log.
struct OpenDatabase : sqlite3_io_methods {
  OpenDatabase(const sqlite3_io_methods& usual, const char* name, mode_t mode)
      : sqlite3_io_methods(usual),
        closeUsually(usual.xClose),
        isAlone(sqlite3_uri_boolean(name, "alone", false)),
        index(name, mode) {
    xShmMap = [](sqlite3_file* file, int part, int, int, volatile void** found) {
      const int code = answer([&] { return of(file).index.map(static_cast<size_t>(part), found); });
      if (code != SQLITE_OK || !of(file).isAlone) return code;
      *found = nullptr;
      return SQLITE_READONLY_CANTINIT;  // then SQLite makes an index of its own
    };
    xShmLock = [](sqlite3_file* file, int first, int count, int how) {
      LogIndex& index = of(file).index;
      if (how & SQLITE_SHM_UNLOCK) return index.unlock(first, count);
      return index.lock(first, count, how & SQLITE_SHM_SHARED ? F_RDLCK : F_WRLCK);
    };
    xShmBarrier = [](sqlite3_file* file) { of(file).index.exchange(); };
    xShmUnmap = [](sqlite3_file* file, int isLast) {
      if (isLast) of(file).index.remove();
      of(file).index.close();
      return SQLITE_OK;
    };
    xClose = [](sqlite3_file* file) {
      std::unique_ptr<OpenDatabase> self(&of(file));
      return self->closeUsually(file);
    };
  }

  static OpenDatabase& of(sqlite3_file* file) {
    return const_cast<OpenDatabase&>(static_cast<const OpenDatabase&>(*file->pMethods));
  }

  int (*const closeUsually)(sqlite3_file*);
  const bool isAlone;
  LogIndex index;
};

struct WayOfOpenFiles : sqlite3_vfs {
  explicit WayOfOpenFiles(const char* name) : sqlite3_vfs(*usual()) {
    zName = name;
    xOpen = [](sqlite3_vfs* self, const char* name, sqlite3_file* file, int flags, int* result) {
      // Somebody may have put a pipe there, which would never open.
      struct stat there;
      if (name && lstat(name, &there) == 0 && !S_ISREG(there.st_mode)) return SQLITE_CANTOPEN;
      int code = usual()->xOpen(self, name, file, flags, result);
      if (code != SQLITE_OK || !(flags & SQLITE_OPEN_MAIN_DB)) return code;
      return answer([&] {
        struct stat found {};
        lstat(name, &found);
        file->pMethods = new OpenDatabase(*file->pMethods, name, found.st_mode & 0777);
        return SQLITE_OK;
      });
    };
    // SQLite would write back what a journal says, and then delete the file that it names.
    xAccess = [](sqlite3_vfs* self, const char* name, int flags, int* result) {
      if (!std::string_view(name).ends_with("-journal")) return usual()->xAccess(self, name, flags, result);
      *result = 0;
      return SQLITE_OK;
    };
    // The usual one follows links; the file itself is never opened through one.
    xFullPathname = [](sqlite3_vfs*, const char* name, int size, char* full) {
      size_t length = std::strlen(name) + 1;
      if (length > static_cast<size_t>(size)) return SQLITE_CANTOPEN;
      std::memcpy(full, name, length);
      return SQLITE_OK;
    };
    sqlite3_vfs_register(this, false);
  }

  static sqlite3_vfs* usual() {
    static sqlite3_vfs* const found = sqlite3_vfs_find(nullptr);
    return found;
  }
};

}  // namespace

const char* wayOfOpenFiles(bool toRead) {
  struct Ways {
    WayOfOpenFiles usual{"open"}, toRead{"open to read"};
    // SQLite tries 100 times, with pauses of up to 10 s in all.
    Ways() {
      toRead.xSleep = [](sqlite3_vfs*, int time) { return usleep(std::min(time, 500)), time; };
    }
  };
  const Ways& ways = immortal<Ways>();
  return toRead ? ways.toRead.zName : ways.usual.zName;
}

}  // namespace platform
