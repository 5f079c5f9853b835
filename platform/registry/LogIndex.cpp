#include "platform/registry/LogIndex.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>

#include <algorithm>
#include <cstring>

#include "platform/base/FileLock.h"

namespace platform {
namespace {

constexpr off_t kLocks = 120, kInUse = 128;
constexpr int kWriteLock = 0;

}  // namespace

// Whoever comes first begins it anew: after a power cut it may not fit the log. Three bytes stay: a file that is
// emptied and written would go to the disk when it is closed.
int LogIndex::open() {
  Descriptor file(::open(path_.c_str(), O_RDWR | O_CREAT | O_NOFOLLOW | O_CLOEXEC, mode_));
  struct stat found;
  if (!file || fstat(file, &found) != 0) return SQLITE_CANTOPEN;
  const bool isFirst = lockBytes(file, F_WRLCK, kInUse);
  if (isFirst && ftruncate(file, 3) != 0) return SQLITE_IOERR_SHMOPEN;
  if ((found.st_mode & 0777) != mode_)
    fchmod(file, mode_);  // the umask, or somebody who wants it for himself
  if (!lockBytes(file, F_RDLCK, kInUse)) return SQLITE_BUSY;
  file_ = std::move(file);
  return SQLITE_OK;
}

// Closing alone is not enough: see NamedFile.
void LogIndex::close() {
  if (file_) lockBytes(file_, F_UNLCK, 0, 0);
  file_ = Descriptor();
  parts_.clear();
  known_ = {};
  isWriter_ = false;
}

void LogIndex::remove() {
  ::unlink(path_.c_str());
}

int LogIndex::map(size_t part, volatile void** found) {
  *found = nullptr;
  if (int code = file_ ? SQLITE_OK : open()) return code;
  if (parts_.size() <= part || !parts_[part]) {
    Part added = std::make_unique<uint32_t[]>(kPartSize / sizeof(uint32_t));
    parts_.resize(std::max(parts_.size(), part + 1));
    parts_[part] = std::move(added);
    if (part == 0) {
      listen();
    } else if (!load(part, start().heads[0].frames)) {
      parts_[part].reset();
      return SQLITE_IOERR_SHMMAP;
    }
  }
  *found = parts_[part].get();
  return SQLITE_OK;
}

int LogIndex::lock(int first, int count, short type) {
  if (!lockBytes(file_, type, kLocks + first, count)) return SQLITE_BUSY;
  const bool isWriter = first == kWriteLock && type == F_WRLCK;
  constexpr Head kNone[2] = {};
  if (isWriter && isLogCutOff()) write(kNone, sizeof kNone, 0);
  exchange();
  if (isWriter) isWriter_ = true;
  return SQLITE_OK;
}

int LogIndex::unlock(int first, int count) {
  tell();
  if (first == kWriteLock) isWriter_ = false;
  return lockBytes(file_, F_UNLCK, kLocks + first, count) ? SQLITE_OK : SQLITE_IOERR_UNLOCK;
}

void LogIndex::exchange() {
  tell();
  listen();
}

LogIndex::Start LogIndex::start() const {
  Start start;
  std::memcpy(&start, parts_[0].get(), sizeof start);
  return start;
}

// Without room on the disk the index begins anew: to tell half of it would lose what has been committed.
void LogIndex::write(const void* bytes, size_t size, size_t place) {
  if (pwrite(file_, bytes, size, static_cast<off_t>(place)) == static_cast<ssize_t>(size)) return;
  [[maybe_unused]] int isEmpty = ftruncate(file_, 0);
}

// SQLite changes the frames, then the second head, then the first. The frames are told as a whole, for some may have
// been cut off; without any it is enough that the file is long enough for others.
void LogIndex::tell() {
  if (parts_.empty()) return;
  const Start now = start();
  const bool areFramesNew = isWriter_ && now.heads[1] != known_.heads[1];
  for (size_t part = parts_.size(); areFramesNew && part-- > 0;) {
    const size_t begin = now.heads[1].frames == 0 ? kPartSize - sizeof(uint32_t)
                         : part == 0              ? sizeof(Start)
                                                  : 0;
    if (parts_[part])
      write(parts_[part].get() + begin / sizeof(uint32_t), kPartSize - begin, part * kPartSize + begin);
  }
  for (size_t i = 0; i < std::size(now.marks); ++i)
    if (now.marks[i] != known_.marks[i])
      write(&now.marks[i], sizeof now.marks[i], offsetof(Start, marks) + i * sizeof now.marks[i]);
  for (size_t head : {1, 0})
    if (isWriter_ && now.heads[head] != known_.heads[head])
      write(&now.heads[head], sizeof(Head), head * sizeof(Head));
  known_ = now;
}

// The heads are read first: so the marks and the frames are never older than they.
void LogIndex::listen() {
  if (parts_.empty()) return;
  Start found{};
  [[maybe_unused]] ssize_t lessAtTheEnd = pread(file_, &found, sizeof found, 0);
  if (isWriter_) {
    std::ranges::copy(known_.heads, found.heads);
  } else if (!found.hasHeadsOf(known_) && found.heads[0] == found.heads[1]) {
    bool isWhole = true;
    for (size_t part = 0; part < parts_.size(); ++part)
      isWhole = isWhole && (!parts_[part] || load(part, found.heads[0].frames));
    if (!isWhole) std::ranges::fill(found.heads, Head{});
  }
  std::memcpy(parts_[0].get(), &found, sizeof found);
  known_ = found;
}

// Everybody can do that to the log itself, too, or put an empty one in its place.
bool LogIndex::isLogCutOff() const {
  constexpr off_t kLogHead = 32, kFrameHead = 24;
  Head head{};
  struct stat log {};
  [[maybe_unused]] ssize_t lessAtTheEnd = pread(file_, &head, sizeof head, 0);
  stat(log_.c_str(), &log);
  return head.frames > 0 && log.st_size < kLogHead + off_t{head.frames} * (kFrameHead + head.pageSize);
}

// False when something is missing.
bool LogIndex::load(size_t part, uint32_t frames) {
  struct {
    uint32_t pages[4096];
    uint16_t places[8192];
  } found{};
  static_assert(sizeof found == kPartSize);
  [[maybe_unused]] ssize_t lessAtTheEnd =
      pread(file_, &found, sizeof found, static_cast<off_t>(part * kPartSize));

  const size_t first = part == 0 ? sizeof(Start) / sizeof(uint32_t) : 0;
  const size_t before = part == 0 ? 0 : part * std::size(found.pages) - sizeof(Start) / sizeof(uint32_t);
  const size_t here = std::min(frames - std::min<size_t>(frames, before), std::size(found.pages) - first);
  const uint32_t* pages = found.pages + first;
  if (std::find(pages, pages + here, 0) != pages + here) return false;
  if (std::size(found.places) - static_cast<size_t>(std::ranges::count(found.places, 0)) < here) return false;
  std::memcpy(parts_[part].get() + first, pages, sizeof found - first * sizeof(uint32_t));
  return true;
}

}  // namespace platform
