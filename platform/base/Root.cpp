#include "platform/base/Root.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>

#include "platform/base/Descriptor.h"
#include "platform/base/Immortal.h"

namespace platform {
namespace {

constexpr char kMachinesOwn[] = "/var/lib/allinone";

// Only administrators put programs into the system directory, so these folders are theirs. Everybody may add
// files to open ones, but neither take away nor replace what is another user's. In those an ordinary Debian lets
// nobody open another one's file with O_CREAT, not even root: whoever shares a file there opens it without.
enum class Access : mode_t { kAdministrators = 0755, kEverybody = 0777 | S_ISVTX };

bool makeFolder(const std::string& path, Access access) {
  auto mode = static_cast<mode_t>(access);
  if (mkdir(path.c_str(), mode) != 0) return false;
  chmod(path.c_str(), mode);
  inheritOwner(path);
  return true;
}

// On computers of earlier versions everybody could do everything in such a folder, and who had made one below run/
// owned it. Whoever may puts that right.
void makeOpenFolder(const std::string& path) {
  constexpr auto kMode = static_cast<mode_t>(Access::kEverybody);
  if (makeFolder(path, Access::kEverybody)) return;
  Descriptor folder(open(path.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC));
  struct stat found, above;
  if (!folder || fstat(folder, &found) != 0 || stat(path.substr(0, path.rfind('/')).c_str(), &above) != 0)
    return;
  bool isOfAdministrator = found.st_uid == 0 || found.st_uid == above.st_uid;
  if (isOfAdministrator && (found.st_mode & 07777) == kMode) return;
  [[maybe_unused]] bool isMended =
      (isOfAdministrator || fchown(folder, above.st_uid, above.st_gid) == 0) && fchmod(folder, kMode) == 0;
}

// All that programs meet in. They are there before any user's program could make them, and then own them.
constexpr const char* kMeetingPlaces[] = {"",
                                          "/clipboard",
                                          "/com",
                                          "/desks",
                                          "/locks",
                                          "/obj",
                                          "/profiles",
                                          "/registry",
                                          "/rpc",
                                          "/services",
                                          "/services/control",
                                          "/services/state",
                                          "/usb",
                                          "/windows"};

struct RootFolder {
  std::string path;

  RootFolder() {
    const char* given = std::getenv("WINROOT");
    path = given && *given ? given : kMachinesOwn;
    makeComputer(path);
    // Without links, as the kernel tells where a program lies.
    std::error_code error;
    if (auto real = std::filesystem::canonical(path, error); !error) path = real;
  }
};

struct Settings {
  using Lines = std::multimap<std::string, std::string, std::less<>>;
  Lines values;

  Settings() {
    std::ifstream file(root() + "/computer.conf");
    values = linesOf(std::string(std::istreambuf_iterator<char>(file), {}), '\n');
    const char* given = std::getenv("WINCONF");
    Lines over = given ? linesOf(given, ';') : Lines();
    for (const auto& line : over) values.erase(line.first);
    values.merge(over);
  }

  static Lines linesOf(std::string_view text, char separator) {
    Lines lines;
    while (!text.empty()) {
      auto line = text.substr(0, text.find(separator));
      text.remove_prefix(std::min(text.size(), line.size() + 1));
      if (auto end = line.find_first_of("= "); end != line.npos)
        lines.emplace(line.substr(0, end), line.substr(end + 1));
    }
    return lines;
  }
};

}  // namespace

void makeComputer(const std::string& path) {
  makeFolder(path, Access::kAdministrators);
  for (const char* folder : {"/drives", "/registry", "/hosts"})
    makeFolder(path + folder, Access::kAdministrators);
  makeOpenFolder(path + "/drives/c");
  for (const char* folder : kMeetingPlaces) makeOpenFolder(path + "/run" + folder);
  // Programs are started from these, and all users' menus filled; each user makes his own folder beside theirs.
  makeOpenFolder(path + "/drives/c/Documents and Settings");
  for (const char* folder :
       {"/WINDOWS", "/WINDOWS/system32", "/Program Files", "/Documents and Settings/All Users"})
    makeFolder(path + "/drives/c" + folder, Access::kAdministrators);
}

const std::string& root() {
  return immortal<RootFolder>().path;
}

std::string computerSetting(std::string_view name, std::string_view otherwise) {
  auto values = computerSettings(name);
  return values.empty() ? std::string(otherwise) : values.back();
}

std::vector<std::string> computerSettings(std::string_view name) {
  auto [begin, end] = immortal<Settings>().values.equal_range(name);
  std::vector<std::string> values;
  for (; begin != end; ++begin) values.push_back(begin->second);
  return values;
}

void inheritOwner(const std::string& path) {
  struct stat folder;
  if (geteuid() != 0 || stat(path.substr(0, path.find_last_of('/') + 1).c_str(), &folder) != 0) return;
  [[maybe_unused]] int stays = lchown(path.c_str(), folder.st_uid, folder.st_gid);
}

bool isAdministrator(uid_t user, const std::string& computer) {
  struct stat folder;
  return user == 0 || (stat(computer.c_str(), &folder) == 0 && folder.st_uid == user);
}

bool isTrusted(uid_t user, const std::string& computer) {
  return user == geteuid() || isAdministrator(user, computer);
}

uid_t circleOf(uid_t user) {
  return isAdministrator(user) ? 0 : user;
}

std::string runPath(std::string_view name) {
  std::string path = root() + "/run/";
  size_t made = 0;
  for (size_t slash; (slash = name.find('/', made)) != name.npos; made = slash + 1)
    makeFolder(path + std::string(name.substr(0, slash)), Access::kEverybody);
  return path + std::string(name);
}

}  // namespace platform
