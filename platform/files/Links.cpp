#include "platform/files/Links.h"

#include <fcntl.h>
#include <linux/openat2.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>
#include <climits>

#include "platform/base/Root.h"

namespace platform {
namespace {

std::string pathOf(const Descriptor& file) {
  return "/proc/thread-self/fd/" + std::to_string(static_cast<int>(file));
}

Descriptor refuse(int error) {
  errno = error;
  return Descriptor();
}

// What the kernel does by itself, but for the question at each link.
Descriptor walk(std::string rest, int flags) {
  constexpr int kStep = O_PATH | O_NOFOLLOW | O_CLOEXEC, kMostLinks = 40;
  Descriptor at(open("/", kStep));
  for (int links = 0; rest.erase(0, rest.find_first_not_of('/')), !rest.empty();) {
    std::string name = rest.substr(0, rest.find('/'));
    rest.erase(0, name.size());
    Descriptor next(openat(at, name.c_str(), kStep));
    struct stat found;
    if (!next || fstat(next, &found) != 0) return Descriptor();
    if (!S_ISLNK(found.st_mode)) {
      at = std::move(next);
      continue;
    }
    if (!isTrusted(found.st_uid)) return refuse(EACCES);
    char target[PATH_MAX];
    ssize_t size = readlinkat(next, "", target, sizeof target);
    if (size <= 0) return refuse(ENOENT);
    if (++links > kMostLinks) return refuse(ELOOP);
    rest.insert(0, target, static_cast<size_t>(size));
    if (rest.starts_with('/')) at = Descriptor(open("/", kStep));
  }
  return Descriptor(open(pathOf(at).c_str(), flags | O_CLOEXEC));
}

}  // namespace

// Hardly any path has a link, and the kernel says so in the call that opens it.
Descriptor openPlace(const std::string& path, int flags) {
  open_how how{};
  how.flags = static_cast<unsigned>(flags | O_CLOEXEC);
  how.resolve = RESOLVE_NO_SYMLINKS;
  Descriptor file(static_cast<int>(syscall(SYS_openat2, AT_FDCWD, path.c_str(), &how, sizeof how)));
  // Old kernels do not know the call, and some containers forbid it.
  bool isUnclear = !file && (errno == ELOOP || errno == ENOSYS || errno == EPERM);
  return isUnclear ? walk(path, flags) : std::move(file);
}

HeldPlace holdFile(const std::string& path) {
  Descriptor file = openPlace(path, O_PATH);
  std::string held = pathOf(file);
  return {std::move(file), std::move(held)};
}

HeldPlace holdName(const std::string& path) {
  size_t name = path.rfind('/');
  Descriptor folder = openPlace(path.substr(0, name), O_PATH | O_DIRECTORY);
  std::string held = pathOf(folder) + path.substr(name);
  return {std::move(folder), std::move(held)};
}

bool makeFolders(const std::string& path) {
  constexpr mode_t kOthersRead = 0755;
  if (openPlace(path, O_PATH | O_DIRECTORY)) return true;
  if (errno != ENOENT || !makeFolders(path.substr(0, path.rfind('/')))) return false;
  HeldPlace name = holdName(path);
  return name.file && (mkdir(name.path.c_str(), kOthersRead) == 0 || errno == EEXIST);
}

}  // namespace platform
