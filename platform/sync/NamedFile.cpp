#include "platform/sync/NamedFile.h"

#include <fcntl.h>
#include <sys/stat.h>

#include <cerrno>

#include "platform/laws/LastError.h"

namespace platform {
namespace {

constexpr off_t kOpened = 0;
constexpr off_t kOwned = 1;

struct flock lockOf(short type, off_t byte, off_t length = 1) {
  struct flock lock {};
  lock.l_type = type;
  lock.l_whence = SEEK_SET;
  lock.l_start = byte;
  lock.l_len = length;
  return lock;
}

bool control(int file, int command, struct flock lock) {
  while (fcntl(file, command, &lock) < 0)
    if (errno != EINTR) return false;
  return true;
}

mode_t modeOf(bool toEveryone) {
  return toEveryone ? 0666 : 0644;  // every user can ask isLeftOver
}

// When in doubt (no more descriptors, say) the file is not: to replace one in use would split the object.
bool isLeftOver(const std::string& path) {
  Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW));
  if (!file) return errno == ENOENT;
  auto lock = lockOf(F_WRLCK, kOpened);
  return fcntl(file, F_OFD_GETLK, &lock) == 0 && lock.l_type == F_UNLCK;
}

// The page is written, not just reserved: on a full disk that fails here, and not as a signal to whoever uses
// the mapped page first.
Descriptor create(const std::string& path, mode_t mode) {
  constexpr char kZeros[sizeof(NamedPage)] = {};
  unlink(path.c_str());
  Descriptor file(open(path.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, mode));
  bool ready = file && fchmod(file, mode) == 0 && write(file, kZeros, sizeof kZeros) == sizeof kZeros;
  return ready ? std::move(file) : Descriptor();
}

}  // namespace

std::unique_ptr<NamedFile> NamedFile::open(const std::string& path, bool toEveryone) {
  std::unique_ptr<NamedFile> named(new NamedFile);
  named->isNew_ = isLeftOver(path);
  named->file_ = named->isNew_ ? create(path, modeOf(toEveryone))
                               : Descriptor(::open(path.c_str(), O_RDWR | O_CLOEXEC | O_NOFOLLOW));
  if (named->file_ && control(named->file_, F_OFD_SETLK, lockOf(F_RDLCK, kOpened)))
    named->page_ = share<NamedPage>(named->file_);
  return named->page_ ? std::move(named) : fail<std::unique_ptr<NamedFile>>(codeOfErrno(errno));
}

// Closing alone is not enough: a child that is just being started has a copy of the descriptor until it is a
// program of its own, and the locks would live as long.
NamedFile::~NamedFile() {
  if (file_) control(file_, F_OFD_SETLK, lockOf(F_UNLCK, 0, 0));
}

DWORD NamedFile::setOpenToEveryone(bool everyone) {
  return fchmod(file_, modeOf(everyone)) == 0 ? ERROR_SUCCESS : codeOfErrno(errno);
}

bool NamedFile::tryLock() {
  return control(file_, F_OFD_SETLK, lockOf(F_WRLCK, kOwned));
}

void NamedFile::lock() {
  control(file_, F_OFD_SETLKW, lockOf(F_WRLCK, kOwned));
}

void NamedFile::unlock() {
  control(file_, F_OFD_SETLK, lockOf(F_UNLCK, kOwned));
}

}  // namespace platform
