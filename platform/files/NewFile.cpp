#include "platform/files/NewFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>

#include "platform/laws/Descriptor.h"

namespace platform {

bool makeFile(const std::string& path, mode_t mode) {
  std::string draft = path + ".XXXXXX";
  Descriptor file(mkostemp(draft.data(), O_CLOEXEC));
  if (!file) return false;
  bool made = fchmod(file, mode) == 0 && link(draft.c_str(), path.c_str()) == 0;
  int error = errno;
  unlink(draft.c_str());
  errno = error;
  return made;
}

}  // namespace platform
