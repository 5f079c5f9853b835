/*
 * Registers an SQLite VFS that is the usual one but for the exclusive locks on the index of a
 * database's log. Opening a main database swaps its method table for an object that also holds
 * NAME-lock. An exclusive lock is taken there first and then on the index; where that is busy,
 * shared locks on its bytes will do, unless a reader's mark is in use. Shared locks, and processes
 * without NAME-lock, go the usual way.
 */
#include "platform/registry/ReadableFile.h"

#include <fcntl.h>
#include <sqlite3.h>

#include <memory>
#include <new>
#include <string>

#include "platform/base/FileLock.h"
#include "platform/base/Immortal.h"
#include "platform/base/Root.h"
#include "platform/files/NewFile.h"

namespace platform {
namespace {

constexpr int kFirstMark = 3;

/// None for who may only read.
Descriptor openLock(const std::string& path) {
  auto open = [&] { return Descriptor(::open(path.c_str(), O_RDWR | O_CLOEXEC)); };
  Descriptor file = open();
  if (file || !isAdministrator()) return file;
  makeFile(path, kForItsCreator, inheritOwner);
  return open();
}

/// What SQLite calls for one open database: the usual functions, but for the locks that one has alone.
class ReadableDatabase : public sqlite3_io_methods {
public:
  ReadableDatabase(const sqlite3_io_methods& usual, const std::string& name)
      : sqlite3_io_methods(usual), usual_(usual), alone_(openLock(name + "-lock")) {
    // SQLite takes plain functions, so these capture nothing and find their object through the
    // file's pMethods.
    xShmLock = [](sqlite3_file* file, int first, int count, int how) {
      ReadableDatabase& self = of(file);
      if (!self.alone_ || how & SQLITE_SHM_SHARED) return self.usual_.xShmLock(file, first, count, how);
      return how & SQLITE_SHM_UNLOCK ? self.unlock(file, first, count) : self.lock(file, first, count);
    };
    xClose = [](sqlite3_file* file) {
      std::unique_ptr<ReadableDatabase> self(&of(file));
      return self->usual_.xClose(file);
    };
  }

private:
  static ReadableDatabase& of(sqlite3_file* file) {
    return const_cast<ReadableDatabase&>(static_cast<const ReadableDatabase&>(*file->pMethods));
  }

  // Where a reader has the byte, sharing it still keeps out who writes by hand, with the sqlite3 shell.
  int lock(sqlite3_file* file, int first, int count) {
    if (!lockBytes(alone_, F_WRLCK, first, count)) return SQLITE_BUSY;
    int code = usual_.xShmLock(file, first, count, SQLITE_SHM_LOCK | SQLITE_SHM_EXCLUSIVE);
    // With first 4 and count 3, bytes 4 and 5 may get shared; if the mark of 6 is in use, the code
    // stays SQLITE_BUSY and both are given back.
    for (int byte = first; code == SQLITE_BUSY && !isMarkInUse(file, byte); ++byte) {
      if (usual_.xShmLock(file, byte, 1, SQLITE_SHM_LOCK | SQLITE_SHM_SHARED) != SQLITE_OK) break;
      shared_ |= 1 << byte;
      if (byte == first + count - 1) code = SQLITE_OK;
    }
    if (code != SQLITE_OK) giveBack(file, first, count);
    return code;
  }

  int unlock(sqlite3_file* file, int first, int count) {
    // lock() shares the whole range or none of it, so the first bit speaks for all. The range must
    // be the one that was locked.
    const bool isShared = shared_ & 1 << first;
    const int code =
        isShared ? SQLITE_OK : usual_.xShmLock(file, first, count, SQLITE_SHM_UNLOCK | SQLITE_SHM_EXCLUSIVE);
    giveBack(file, first, count);
    return code;
  }

  // NAME-lock goes last, so whoever gets it next does not meet this one's locks on the index.
  void giveBack(sqlite3_file* file, int first, int count) {
    for (int byte = first; byte < first + count; ++byte)
      if (shared_ & 1 << byte) usual_.xShmLock(file, byte, 1, SQLITE_SHM_UNLOCK | SQLITE_SHM_SHARED);
    shared_ &= ~(((1 << count) - 1) << first);
    lockBytes(alone_, F_UNLCK, first, count);
  }

  // The marks stand in the index behind its two heads and a number.
  bool isMarkInUse(sqlite3_file* file, int byte) const {
    constexpr int kPart = 32768, kMarks = 100;
    constexpr uint32_t kUnused = ~uint32_t{0};
    volatile void* index = nullptr;
    if (byte < kFirstMark) return false;
    // What cannot be looked at counts as in use, so the lock stays busy.
    if (usual_.xShmMap(file, 0, kPart, false, &index) != SQLITE_OK || !index) return true;
    // Byte 5 has word 25 + 5 - 3 = 27, which is at offset 108.
    return static_cast<volatile uint32_t*>(index)[kMarks / sizeof(uint32_t) + byte - kFirstMark] != kUnused;
  }

  const sqlite3_io_methods& usual_;
  const Descriptor alone_;
  int shared_ = 0;  // a bit for each byte that a reader has, too
};

struct WayOfReadableFiles : sqlite3_vfs {
  WayOfReadableFiles() : sqlite3_vfs(*usual()) {
    zName = "readable";
    xOpen = [](sqlite3_vfs* self, const char* name, sqlite3_file* file, int flags, int* result) {
      const int code = usual()->xOpen(self, name, file, flags, result);
      if (code != SQLITE_OK || !(flags & SQLITE_OPEN_MAIN_DB)) return code;
      try {
        // xClose frees it. Should memory run out here, pMethods keeps the usual table, with which
        // SQLite can still close the file.
        file->pMethods = new ReadableDatabase(*file->pMethods, name);
        return SQLITE_OK;
      } catch (const std::bad_alloc&) {
        return SQLITE_NOMEM;
      }
    };
    // Not as the default: only who asks for this name gets it.
    sqlite3_vfs_register(this, false);
  }

  static sqlite3_vfs* usual() {
    static sqlite3_vfs* const found = sqlite3_vfs_find(nullptr);
    return found;
  }
};

}  // namespace

const char* wayOfReadableFiles() {
  return immortal<WayOfReadableFiles>().zName;
}

}  // namespace platform
