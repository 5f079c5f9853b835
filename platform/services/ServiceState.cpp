#include "platform/services/ServiceState.h"

#include <sys/inotify.h>
#include <sys/stat.h>

#include <filesystem>
#include <optional>

#include "platform/base/FileLock.h"
#include "platform/base/SharedPlace.h"
#include "platform/services/Services.h"

namespace platform {

static bool isOfTrusted(int file) {
  struct stat found;
  return fstat(file, &found) == 0 && isTrusted(found.st_uid);
}

static std::optional<SERVICE_STATUS> readStateOf(const std::string& name, uid_t starter) {
  const std::string path = placeToFind(runPath(servicePath("state", name, starter)));
  Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK));
  SERVICE_STATUS status;
  const bool counts = file && isOfTrusted(file) && hasWriterElsewhere(file) &&
                      pread(file, &status, sizeof status, 0) == sizeof status;
  return counts ? std::optional(status) : std::nullopt;
}

SERVICE_STATUS readServiceState(const std::string& name) {
  for (uid_t starter : serviceStarters())
    if (auto status = readStateOf(name, starter)) return *status;
  return {SERVICE_WIN32_OWN_PROCESS, SERVICE_STOPPED, 0, 0, 0, 0, 0};
}

bool isServedForAll(const std::string& name) {
  const auto status = readStateOf(name, serviceStarters().front());
  return status && status->dwCurrentState == SERVICE_RUNNING;
}

bool isServedForOne(const std::string& name) {
  const std::string begin = runPath(servicePath("state", name, 0)) + '~';
  std::error_code error;
  std::filesystem::directory_iterator entry(begin.substr(0, begin.rfind('/')), error), end;
  for (; !error && entry != end; entry.increment(error)) {
    const std::string& path = entry->path().native();
    if (!path.starts_with(begin) || path[begin.size()] == '~')
      continue;  // an administrator's second name has two
    const Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK));
    if (file && hasWriterElsewhere(file)) return true;
  }
  return false;
}

Descriptor watchServices() {
  Descriptor news(inotify_init1(IN_CLOEXEC | IN_NONBLOCK));
  const auto watch = [&](const char* folder, uint32_t events) {
    return inotify_add_watch(news, runPath(folder).c_str(), events) >= 0;
  };
  const bool isWatched =
      news && watch("services/state/", IN_MODIFY | IN_CLOSE_WRITE) && watch("services/", IN_MOVED_TO);
  return isWatched ? std::move(news) : Descriptor();
}

void skipNews(int watch) {
  char events[4096];
  [[maybe_unused]] ssize_t skipped = read(watch, events, sizeof events);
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
