#include "platform/files/Paths.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <vector>

#include "platform/text/CodePage.h"

namespace platform {
namespace {

bool isSeparator(char c) {
  return c == '\\' || c == '/';
}
bool isForbidden(char c) {
  return static_cast<unsigned char>(c) < ' ' ||
         std::string_view("<>:\"|?*").find(c) != std::string_view::npos;
}
bool exists(const std::string& path) {
  return faccessat(AT_FDCWD, path.c_str(), F_OK, AT_SYMLINK_NOFOLLOW) == 0;
}

// The path's names without ".", "..", and the dots and blanks at the end that Windows never looks at.
std::vector<std::string_view> namesIn(std::string_view path) {
  std::vector<std::string_view> names;
  while (!path.empty()) {
    auto name = path.substr(0, std::find_if(path.begin(), path.end(), isSeparator) - path.begin());
    path.remove_prefix(std::min(path.size(), name.size() + 1));
    if (name == "..") {
      if (!names.empty()) names.pop_back();
      continue;
    }
    name = name.substr(0, name.find_last_not_of(". ") + 1);
    if (!name.empty()) names.push_back(name);
  }
  return names;
}

std::string nameInAnyCase(const std::string& folder, std::string_view name) {
  std::string given = toUtf8(name), folded = foldCase(name);
  if (exists(folder + '/' + given)) return given;
  std::error_code error;
  std::filesystem::directory_iterator entry(folder, error), end;
  for (; !error && entry != end; entry.increment(error)) {
    std::string found = entry->path().filename().string();
    if (foldCase(fromUtf8(found)) == folded) return found;
  }
  return given;
}

}  // namespace

std::string linuxPath(std::string_view path, const std::string& computer) {
  char drive = 'c';
  if (path.size() >= 2 && path[1] == ':') {
    drive = foldCase(path[0]);
    path.remove_prefix(2);
  } else if (path.empty() || (path.size() >= 2 && isSeparator(path[0]) && isSeparator(path[1]))) {
    return {};
  }
  if (drive < 'a' || drive > 'z' || std::any_of(path.begin(), path.end(), isForbidden)) return {};

  std::string place = computer + "/drives/" + drive;
  for (auto name : namesIn(path)) place += '/' + nameInAnyCase(place, name);
  return place;
}

std::string windowsPath(std::string_view path) {
  std::string drives = root() + "/drives/";
  if (!path.starts_with(drives) || path.size() == drives.size())
    return "C:\\" + fromUtf8(path.substr(path.rfind('/') + 1));
  path.remove_prefix(drives.size());
  std::string place = fromUtf8(path.substr(1));
  std::replace(place.begin(), place.end(), '/', '\\');
  return std::string{static_cast<char>(path[0] - 'a' + 'A'), ':'} + (place.empty() ? "\\" : place);
}

}  // namespace platform
