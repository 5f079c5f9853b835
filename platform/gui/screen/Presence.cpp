/*
 * Shows other processes that somebody is there, by a locked byte in a file named after the user.
 * isSomebodyPresent() goes through these files and looks for a lock that another holds.
 */
#include "platform/gui/screen/Presence.h"

#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>

#include "platform/base/FileLock.h"
#include "platform/base/SharedPlace.h"

namespace platform::screen {
namespace {

constexpr char kFolder[] = "desks/";

bool isOfMaster(int file) {
  struct stat info;
  // Asks the open file, not its path, so the answer is about the very file whose locks are
  // examined.
  return fstat(file, &info) == 0 && S_ISREG(info.st_mode) && circleOf(info.st_uid) == circleOf();
}

}  // namespace

Presence::Presence() {
  constexpr mode_t kOthersRead = 0644;
  const std::string path = placeToMake(runPath(kFolder) + std::to_string(geteuid()));
  file_ = Descriptor(open(path.c_str(), O_RDWR | O_CREAT | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC, kOthersRead));
  constexpr off_t kMost = 1000;
  // Several of one user take a byte each: the first that can be locked.
  for (off_t byte = 0; file_ && byte < kMost && !lockBytes(file_, F_WRLCK, byte);) ++byte;
}

bool isSomebodyPresent() {
  std::error_code error;
  std::filesystem::directory_iterator user(runPath(kFolder), error), end;
  for (; !error && user != end; user.increment(error)) {
    Descriptor file(open(user->path().c_str(), O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC));
    if (file && isOfMaster(file) && hasWriterElsewhere(file)) return true;
  }
  return false;
}

}  // namespace platform::screen
