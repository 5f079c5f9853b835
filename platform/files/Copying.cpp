/*
 * Copies a file through the Windows calls of its neighbours: it opens both sides, moves the bytes
 * in parts, then carries over the right to be run. A copy that fails halfway is deleted, and the
 * caller gets the code of the failure.
 */
#include <fcntl.h>
#include <sys/stat.h>

#include <array>
#include <filesystem>

#include "platform/base/LastError.h"
#include "platform/files/Links.h"
#include "platform/files/Paths.h"
#include "platform/include/fileapi.h"

namespace {

/// Closes it when it goes.
class Opened {
public:
  Opened(LPCSTR path, DWORD access, DWORD share, DWORD disposition)
      : handle_(CreateFileA(path, access, share, nullptr, disposition, FILE_ATTRIBUTE_NORMAL, nullptr)) {}
  ~Opened() {
    if (isThere()) CloseHandle(handle_);
  }
  // Two owners would close the same handle twice.
  Opened(const Opened&) = delete;

  bool isThere() const { return handle_ != INVALID_HANDLE_VALUE; }
  operator HANDLE() const { return handle_; }

private:
  const HANDLE handle_;
};

// A read of 0 bytes is the end. A file of 100000 bytes goes in parts of 65536 and 34464.
bool copyAll(HANDLE from, HANDLE to) {
  std::array<char, 0x10000> part;
  for (;;) {
    DWORD size = 0, written = 0;
    if (!ReadFile(from, part.data(), part.size(), &size, nullptr)) return false;
    if (size == 0) return true;
    if (!WriteFile(to, part.data(), size, &written, nullptr) || written != size) return false;
  }
}

/// Windows knows a program by what is in the file: its copy is one, too.
void keepRunnable(LPCSTR from, LPCSTR to) {
  // Adds only the execute bits: 0644 becomes 0755 if the source has all three. O_PATH is enough to
  // look at the source, but fchmod() needs a target that is really open. A failure here does not
  // fail the copy.
  struct stat program, copy;
  const platform::Descriptor source = platform::openPlace(platform::linuxPath(from), O_PATH),
                             target = platform::openPlace(platform::linuxPath(to), O_RDONLY | O_NONBLOCK);
  if (source && target && fstat(source, &program) == 0 && fstat(target, &copy) == 0)
    fchmod(target, copy.st_mode | (program.st_mode & 0111));
}

}  // namespace

BOOL WINAPI CopyFileA(LPCSTR from, LPCSTR to, BOOL onlyNew) {
  // It would be emptied first.
  std::error_code error;
  if (from && to && std::filesystem::equivalent(platform::linuxPath(from), platform::linuxPath(to), error))
    return platform::fail(ERROR_ACCESS_DENIED);
  Opened source(from, GENERIC_READ, FILE_SHARE_READ, OPEN_EXISTING);
  if (!source.isThere()) return FALSE;
  DWORD code;
  {
    Opened copy(to, GENERIC_WRITE, 0, onlyNew ? CREATE_NEW : CREATE_ALWAYS);
    // Nothing is deleted here: with onlyNew, the file in the way is not ours.
    if (!copy.isThere()) return FALSE;
    if (copyAll(source, copy)) return keepRunnable(from, to), TRUE;
    // Kept before the copy is closed and deleted, as both may change the last error. The block
    // closes it first.
    code = GetLastError();
  }
  DeleteFileA(to);
  return platform::fail(code);
}
