#include "platform/services/ServiceState.h"

#include <sys/stat.h>

#include "platform/base/FileLock.h"
#include "platform/base/SharedPlace.h"
#include "platform/services/Services.h"

namespace platform {

static bool isOfTrusted(int file) {
  struct stat found;
  return fstat(file, &found) == 0 && isTrusted(found.st_uid);
}

SERVICE_STATUS readServiceState(const std::string& name) {
  for (uid_t starter : serviceStarters()) {
    const std::string path = placeToFind(runPath(servicePath("state", name, starter)));
    Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK));
    SERVICE_STATUS status;
    if (file && isOfTrusted(file) && hasWriterElsewhere(file) &&
        pread(file, &status, sizeof status, 0) == sizeof status)
      return status;
  }
  return {SERVICE_WIN32_OWN_PROCESS, SERVICE_STOPPED, 0, 0, 0, 0, 0};
}

Descriptor newServiceState(const std::string& name) {
  const std::string path = placeToMake(runPath(servicePath("state", name)));
  constexpr mode_t kOthersRead = 0644;
  unlink(path.c_str());
  Descriptor file(open(path.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0600));
  // Locked first: who may read it could lock it, too.
  bool isReady = file && lockBytes(file, F_WRLCK) && fchmod(file, kOthersRead) == 0 &&
                 writeServiceState(file, {SERVICE_WIN32_OWN_PROCESS, SERVICE_START_PENDING, 0, 0, 0, 0, 0});
  return isReady ? std::move(file) : Descriptor();
}

bool writeServiceState(int file, const SERVICE_STATUS& status) {
  return pwrite(file, &status, sizeof status, 0) == sizeof status;
}

}  // namespace platform
