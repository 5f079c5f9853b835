#include "platform/sync/NamedFile.h"

#include <fcntl.h>
#include <sys/stat.h>

#include <cerrno>
#include <chrono>
#include <filesystem>
#include <random>
#include <thread>

#include "platform/base/FileLock.h"
#include "platform/base/LastError.h"
#include "platform/base/Root.h"

namespace platform {

using namespace std::chrono_literals;

namespace {

constexpr off_t kOpened = 0;
constexpr off_t kOwned = 1;

mode_t modeOf(bool toEveryone) {
  return toEveryone ? 0666 : 0644;  // every user can ask useOf
}

bool isOpenToEveryone(const struct stat& file) {
  return file.st_mode & S_IWOTH;
}

enum class Use { kNone, kByStranger, kByTrusted };

// When in doubt (no more descriptors, say) somebody has it open: to replace one in use would split the object. But
// what a stranger keeps for himself is no object, nor is a socket or a link.
Use useOf(const std::string& path, bool ofEveryone) {
  Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK));
  if (!file) return errno == EMFILE || errno == ENFILE || errno == ENOMEM ? Use::kByTrusted : Use::kNone;
  struct stat found;
  if (fstat(file, &found) != 0 || !S_ISREG(found.st_mode) || !isLockedElsewhere(file, kOpened))
    return Use::kNone;
  if (isTrusted(found.st_uid)) return Use::kByTrusted;
  return ofEveryone && isOpenToEveryone(found) ? Use::kByStranger : Use::kNone;
}

std::string ownFile(const std::string& object) {
  return object + '~' + std::to_string(geteuid());
}

/// Empty when nobody has the object open; without `ofEveryone`, when only strangers have. Theirs count last: with a
/// second one they could part those who share the first. Tidies up what create() had to put elsewhere.
std::string fileInUse(const std::string& object, bool ofEveryone) {
  const std::string own = ownFile(object);
  if (useOf(own, ofEveryone) == Use::kByTrusted) return own;
  std::string strangers;
  std::error_code error;
  std::filesystem::directory_iterator entry(object.substr(0, object.rfind('/')), error), end;
  for (; !error && entry != end; entry.increment(error)) {
    const std::string& path = entry->path().native();
    if (!path.starts_with(object) || path.rfind('~') != object.size()) continue;
    const Use use = useOf(path, ofEveryone);
    if (use == Use::kByTrusted) return path;
    if (use == Use::kByStranger) strangers = path;
    if (use == Use::kNone && path.starts_with(own + '.')) unlink(path.c_str());
  }
  return strangers;
}

// The page is written, not just reserved: on a full disk that fails here, and not as a signal to whoever uses
// the mapped page first.
Descriptor create(const std::string& object, mode_t mode) {
  constexpr char kZeros[sizeof(NamedPage)] = {};
  std::string path = ownFile(object);
  auto make = [&] {
    unlink(path.c_str());
    return Descriptor(open(path.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, mode));
  };
  Descriptor file = make();
  if (!file && errno == EEXIST) {  // a stranger has put something there that cannot be taken away
    path += '.' + std::to_string(std::random_device()());
    file = make();
  }
  bool ready = file && fchmod(file, mode) == 0 && write(file, kZeros, sizeof kZeros) == sizeof kZeros;
  return ready ? std::move(file) : Descriptor();
}

Descriptor reopen(const std::string& path) {
  return Descriptor(open(path.c_str(), O_RDWR | O_CLOEXEC | O_NOFOLLOW));
}

}  // namespace

std::unique_ptr<NamedFile> NamedFile::open(const std::string& object, bool toEveryone) {
  std::string used = fileInUse(object, toEveryone);
  return used.empty() ? take(create(object, modeOf(toEveryone)), true) : take(reopen(used), false);
}

std::unique_ptr<NamedFile> NamedFile::openExisting(const std::string& object) {
  std::string used = fileInUse(object, true);
  return used.empty() ? fail<std::unique_ptr<NamedFile>>(ERROR_FILE_NOT_FOUND) : take(reopen(used), false);
}

std::unique_ptr<NamedFile> NamedFile::take(Descriptor file, bool isNew) {
  std::unique_ptr<NamedFile> named(new NamedFile);
  named->isNew_ = isNew;
  named->file_ = std::move(file);
  if (named->file_ && lockBytes(named->file_, F_RDLCK, kOpened))
    named->page_ = sharePage<NamedPage>(named->file_);
  return named->page_ ? std::move(named) : fail<std::unique_ptr<NamedFile>>(codeOfErrno(errno));
}

// Closing alone is not enough: a child that is just being started has a copy of the descriptor until it is a
// program of its own, and the locks would live as long.
NamedFile::~NamedFile() {
  if (file_) lockBytes(file_, F_UNLCK, 0, 0);
}

bool NamedFile::isOpenToEveryone() const {
  struct stat found;
  return fstat(file_, &found) == 0 && platform::isOpenToEveryone(found);
}

DWORD NamedFile::setOpenToEveryone(bool everyone) {
  return fchmod(file_, modeOf(everyone)) == 0 ? ERROR_SUCCESS : codeOfErrno(errno);
}

bool NamedFile::tryLock() {
  return lockBytes(file_, F_WRLCK, kOwned);
}

// Whoever may write the file can keep the lock for good: then each change is made without, and at worst one of two that
// come at the same moment is lost.
void NamedFile::lock() {
  constexpr auto kPatience = 2s;
  const auto start = std::chrono::steady_clock::now();
  while (!tryLock()) {
    if (isKept_) return;
    std::this_thread::sleep_for(50us);
    isKept_ = std::chrono::steady_clock::now() - start > kPatience;
  }
  isKept_ = false;
}

void NamedFile::unlock() {
  lockBytes(file_, F_UNLCK, kOwned);
}

}  // namespace platform
