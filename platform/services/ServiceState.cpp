#include "platform/services/ServiceState.h"

#include <sys/stat.h>

#include "platform/base/FileLock.h"
#include "platform/base/Root.h"
#include "platform/services/Services.h"

namespace platform {

SERVICE_STATUS readServiceState(const std::string& name) {
  SERVICE_STATUS status;
  Descriptor file(
      open(runPath(servicePath("state", name)).c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK));
  bool counts = file && isLockedElsewhere(file) && pread(file, &status, sizeof status, 0) == sizeof status;
  return counts ? status : SERVICE_STATUS{SERVICE_WIN32_OWN_PROCESS, SERVICE_STOPPED, 0, 0, 0, 0, 0};
}

Descriptor newServiceState(const std::string& name) {
  std::string path = runPath(servicePath("state", name));
  constexpr mode_t kOthersRead = 0644;
  unlink(path.c_str());  // it may be another user's
  Descriptor file(open(path.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, kOthersRead));
  bool isReady = file && fchmod(file, kOthersRead) == 0 && lockBytes(file, F_WRLCK) &&
                 writeServiceState(file, {SERVICE_WIN32_OWN_PROCESS, SERVICE_START_PENDING, 0, 0, 0, 0, 0});
  return isReady ? std::move(file) : Descriptor();
}

bool writeServiceState(int file, const SERVICE_STATUS& status) {
  return pwrite(file, &status, sizeof status, 0) == sizeof status;
}

}  // namespace platform
