#include "platform/files/NewFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>

#include "platform/laws/Descriptor.h"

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
  if (fchmod(file, mode) != 0) return false;
  if (fill) fill(name);
  return (!fill || fsync(file) == 0) && link(name.c_str(), path.c_str()) == 0;
}

}  // namespace platform
