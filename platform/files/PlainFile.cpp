#include "platform/files/PlainFile.h"

#include <fcntl.h>
#include <sys/stat.h>

#include <cerrno>

#include "platform/files/NewFile.h"

namespace platform {
namespace {

// The file is ours and open: "bad descriptor" can only mean that it was opened for the other direction.
DWORD codeOfTransfer(int error) {
  return error == EBADF ? ERROR_ACCESS_DENIED : codeOfErrno(error);
}

// `move` is read or write: until all is through, the file ends or an error comes.
template <class Byte, class Move>
DWORD transfer(Byte* bytes, DWORD size, DWORD& done, OVERLAPPED* overlapped, Move move) {
  done = 0;
  if (overlapped) return ERROR_INVALID_PARAMETER;
  if (!bytes && size) return ERROR_INVALID_USER_BUFFER;
  while (done < size) {
    ssize_t moved = move(bytes + done, size - done);
    if (moved == 0) break;
    if (moved > 0)
      done += static_cast<DWORD>(moved);
    else if (errno != EINTR)
      return codeOfTransfer(errno);
  }
  return ERROR_SUCCESS;
}

}  // namespace

DWORD PlainFile::read(void* buffer, DWORD size, DWORD& done, OVERLAPPED* overlapped) {
  return transfer(static_cast<char*>(buffer), size, done, overlapped,
                  [this](char* to, size_t count) { return ::read(file_, to, count); });
}

DWORD PlainFile::write(const void* data, DWORD size, DWORD& done, OVERLAPPED* overlapped) {
  return transfer(static_cast<const char*>(data), size, done, overlapped,
                  [this](const char* from, size_t count) { return ::write(file_, from, count); });
}

DWORD PlainFile::setOpenToEveryone(bool everyone) {
  return fchmod(file_, everyone ? kForEveryone : kForItsCreator) == 0 ? ERROR_SUCCESS : codeOfErrno(errno);
}

uid_t PlainFile::getOwner() const {
  struct stat file;
  return fstat(file_, &file) == 0 ? file.st_uid : static_cast<uid_t>(-1);
}

DWORD PlainFile::seek(int64_t distance, DWORD origin, int64_t& place) {
  constexpr int kOrigins[] = {SEEK_SET, SEEK_CUR, SEEK_END};
  if (origin > FILE_END) return ERROR_INVALID_PARAMETER;
  place = lseek(file_, distance, kOrigins[origin]);
  if (place < 0) return errno == EINVAL ? ERROR_NEGATIVE_SEEK : codeOfErrno(errno);
  bool asksOnly = origin == FILE_CURRENT && distance == 0;
  if (!asksOnly) fcntl(file_, F_SETFL, origin == FILE_END && distance == 0 ? O_APPEND : 0);
  return ERROR_SUCCESS;
}

}  // namespace platform
