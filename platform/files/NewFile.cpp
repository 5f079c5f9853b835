#include "platform/files/NewFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>

#include "platform/base/Descriptor.h"
#include "platform/base/LastError.h"

namespace platform {

namespace {

struct Draft {
  std::string path;

  ~Draft() {
    int error = errno;
    unlink(path.c_str());
    errno = error;
  }
};

}  // namespace

bool makeFile(const std::string& path, mode_t mode, const std::function<void(const std::string&)>& fill) {
  std::string name = path + ".XXXXXX";
  Descriptor file(mkostemp(name.data(), O_CLOEXEC));
  if (!file) return false;
  Draft draft{name};
  if (fill) fill(name);  // before others may open it: who reads a file can also lock it
  return fchmod(file, mode) == 0 && (!fill || fsync(file) == 0) && link(name.c_str(), path.c_str()) == 0;
}

DWORD replaceFile(const std::string& path, mode_t mode, std::string_view content) {
  std::string name = path + ".XXXXXX";
  Descriptor file(mkostemp(name.data(), O_CLOEXEC));
  if (!file) return errno == ENOENT ? ERROR_PATH_NOT_FOUND : codeOfErrno(errno);
  Draft draft{name};
  errno = ENOSPC;  // the only reason why a file takes less than it is given
  bool isWritten = write(file, content.data(), content.size()) == static_cast<ssize_t>(content.size());
  bool isReplaced =
      isWritten && fchmod(file, mode) == 0 && fsync(file) == 0 && rename(name.c_str(), path.c_str()) == 0;
  return isReplaced ? ERROR_SUCCESS : codeOfErrno(errno);
}

}  // namespace platform
