#include "platform/base/FileLock.h"

#include <sys/file.h>

#include <cerrno>

#include "platform/base/Root.h"

namespace platform {

static struct flock lockOf(short type, off_t first, off_t count) {
  struct flock lock {};
  lock.l_type = type;
  lock.l_whence = SEEK_SET;
  lock.l_start = first;
  lock.l_len = count;
  return lock;
}

bool lockBytes(int file, short type, off_t first, off_t count, int command) {
  auto lock = lockOf(type, first, count);
  while (fcntl(file, command, &lock) < 0)
    if (errno != EINTR) return false;
  return true;
}

bool isLockedElsewhere(int file, off_t byte) {
  auto lock = lockOf(F_WRLCK, byte, 1);
  return fcntl(file, F_OFD_GETLK, &lock) != 0 || lock.l_type != F_UNLCK;
}

bool hasWriterElsewhere(int file) {
  auto lock = lockOf(F_RDLCK, 0, 0);
  return fcntl(file, F_OFD_GETLK, &lock) == 0 && lock.l_type == F_WRLCK;
}

FolderLock::FolderLock(std::string_view folder)
    : folder_(open(runPath(folder).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
  while (flock(folder_, LOCK_EX) < 0 && errno == EINTR) continue;
}

}  // namespace platform
