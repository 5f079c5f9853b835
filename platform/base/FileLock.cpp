#include "platform/base/FileLock.h"

#include <sys/file.h>
#include <sys/stat.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>
#include <ctime>
#include <string>
#include <thread>

#include "platform/base/SharedPlace.h"

namespace platform {

using namespace std::chrono_literals;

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

OwnLock::OwnLock(std::string name) {
  std::ranges::replace(name, '/', '-');
  const std::string path = placeToMake(runPath("locks/" + name + '~' + std::to_string(geteuid())));
  constexpr int kHow = O_RDWR | O_NOFOLLOW | O_CLOEXEC;
  for (int attempt = 0; attempt < 3; ++attempt) {
    Descriptor file(open(path.c_str(), kHow));
    if (!file && errno == ENOENT) {
      file = Descriptor(open(path.c_str(), kHow | O_CREAT | O_EXCL, 0600));
      if (!file && errno == EEXIST) continue;
      if (file) futimens(file, std::array<timespec, 2>{}.data());  // no pause
    }
    struct stat found;
    if (file && fstat(file, &found) == 0 && found.st_uid == geteuid()) {
      file_ = std::move(file);
      return;
    }
    unlink(path.c_str());
  }
}

void OwnLock::take() {
  while (file_ && flock(file_, LOCK_EX) < 0 && errno == EINTR) continue;
}

bool OwnLock::isPause() const {
  constexpr time_t kPause = 60;
  struct stat found;
  if (!file_ || fstat(file_, &found) != 0) return false;
  const time_t age = time(nullptr) - found.st_mtime;
  return age >= 0 && age < kPause;
}

void OwnLock::beginPause() {
  if (file_) futimens(file_, nullptr);
}

FolderLock::FolderLock(std::string_view folder)
    : own_(std::string(folder)), folder_(open(runPath(folder).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
  constexpr auto kPatience = 2s;
  own_.take();
  auto isTaken = [&] {
    return flock(folder_, LOCK_EX | LOCK_NB) < 0 && (errno == EWOULDBLOCK || errno == EINTR);
  };
  if (!isTaken() || own_.isPause()) return;
  for (const auto end = std::chrono::steady_clock::now() + kPatience;
       std::chrono::steady_clock::now() < end;) {
    std::this_thread::sleep_for(500us);
    if (!isTaken()) return;
  }
  own_.beginPause();
}

}  // namespace platform
