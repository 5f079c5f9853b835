/*
 * Fills a draft beside the wanted path and gives it the final name by a hard link, which fails
 * where the name is taken; then the other's file stays, and that counts as success.
 */
#include "platform/registry/NewFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "platform/laws/Descriptor.h"
#include "platform/registry/Database.h"

namespace platform {

void makeFile(const std::string& path, mode_t mode, const std::function<void(const std::string&)>& fill) {
  if (access(path.c_str(), F_OK) == 0) return;
  std::string draft = path + ".XXXXXX";
  if (!Descriptor(mkostemp(draft.data(), O_CLOEXEC))) throw RegistryFailure{ERROR_ACCESS_DENIED};
  chmod(draft.c_str(), mode);
  try {
    fill(draft);
    // On the disk before it gets its name, else a power cut could leave an incomplete file there.
    if (fsync(Descriptor(open(draft.c_str(), O_RDONLY | O_CLOEXEC))) != 0) throw RegistryFailure();
  } catch (...) {
    unlink(draft.c_str());
    throw;
  }
  // Without rename(), which would take the place of a file that others use already.
  int linked = link(draft.c_str(), path.c_str()) == 0 || errno == EEXIST;
  unlink(draft.c_str());
  if (!linked) throw RegistryFailure();
}

}  // namespace platform
