#include <fcntl.h>
#include <sys/stat.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <vector>

#include "platform/base/Lock.h"
#include "platform/base/Object.h"
#include "platform/files/Drives.h"
#include "platform/files/Links.h"
#include "platform/files/Paths.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

// Both are folded.
bool fits(std::string_view name, std::string_view pattern) {
  if (pattern.empty()) return name.empty();
  if (pattern[0] != '*')
    return !name.empty() && (pattern[0] == '?' || pattern[0] == name[0]) &&
           fits(name.substr(1), pattern.substr(1));
  while (pattern.starts_with('*')) pattern.remove_prefix(1);
  for (size_t skipped = 0; skipped <= name.size(); ++skipped)
    if (fits(name.substr(skipped), pattern)) return true;
  return false;
}

FILETIME fileTime(const timespec& time) {
  constexpr uint64_t kFrom1601To1970 = 11'644'473'600;
  uint64_t ticks = (static_cast<uint64_t>(time.tv_sec) + kFrom1601To1970) * 10'000'000 +
                   static_cast<uint64_t>(time.tv_nsec) / 100;
  return {static_cast<DWORD>(ticks), static_cast<DWORD>(ticks >> 32)};
}

/// What is left of a search.
struct Finding : Object {
  const HeldPlace folder;
  Lock lock;
  std::vector<std::string> names GUARDED_BY(lock);  // in UTF-8, the next one last

  Finding(HeldPlace folder, std::vector<std::string> names)
      : folder(std::move(folder)), names(std::move(names)) {}

  bool hasOwnEnd() const override { return true; }

  /// False when there is no more. What has gone since is left out, and so are links that nobody follows.
  bool next(WIN32_FIND_DATAA& found) {
    LockHold hold(lock);
    struct stat file;
    while (!names.empty()) {
      const std::string name = std::move(names.back());
      names.pop_back();
      if (!look(name, file)) continue;
      found = {};
      found.dwFileAttributes = S_ISDIR(file.st_mode) ? FILE_ATTRIBUTE_DIRECTORY : FILE_ATTRIBUTE_NORMAL;
      constexpr DWORD kReadOnly = 1;  // as the folders of a disc are
      if (S_ISDIR(file.st_mode) && !(file.st_mode & S_IWUSR)) found.dwFileAttributes |= kReadOnly;
      found.ftCreationTime = found.ftLastWriteTime = fileTime(file.st_mtim);
      found.ftLastAccessTime = fileTime(file.st_atim);
      uint64_t size = S_ISDIR(file.st_mode) ? 0 : static_cast<uint64_t>(file.st_size);
      found.nFileSizeHigh = static_cast<DWORD>(size >> 32);
      found.nFileSizeLow = static_cast<DWORD>(size);
      fromUtf8(name).copy(found.cFileName, sizeof found.cFileName - 1);
      return true;
    }
    return false;
  }

private:
  bool look(const std::string& name, struct stat& file) const {
    std::string path = folder.path + '/' + name;
    if (lstat(path.c_str(), &file) != 0) return false;
    if (!S_ISLNK(file.st_mode)) return true;
    Descriptor target = openPlace(path, O_PATH);
    return target && fstat(target, &file) == 0;
  }
};

std::vector<std::string> namesIn(const std::string& folder, std::string_view pattern, bool isRoot) {
  std::string folded = pattern == "*.*" ? "*" : foldCase(pattern);
  std::vector<std::string> names;
  auto offer = [&](const std::string& name) {
    if (fits(foldCase(fromUtf8(name)), folded)) names.push_back(name);
  };
  std::error_code error;
  for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
       entry.increment(error))
    offer(entry->path().filename());
  if (!isRoot) offer("."), offer("..");
  std::ranges::sort(names, std::greater(), [](auto& name) { return foldCase(fromUtf8(name)); });
  return names;
}

}  // namespace
}  // namespace platform

using namespace platform;

HANDLE WINAPI FindFirstFileA(LPCSTR path, LPWIN32_FIND_DATAA found) {
  std::string_view whole = path ? path : "";
  size_t end = whole.find_last_of("\\/:");
  std::string_view above = end == whole.npos ? "C:\\" : whole.substr(0, end + 1);
  std::string place = linuxPath(above);
  if (place.empty()) return fail(ERROR_PATH_NOT_FOUND, INVALID_HANDLE_VALUE);
  HeldPlace folder = holdFile(place);
  if (!folder.file && errno == EACCES) return fail(ERROR_ACCESS_DENIED, INVALID_HANDLE_VALUE);
  if (isWithoutDisc(place)) return fail(ERROR_NOT_READY, INVALID_HANDLE_VALUE);
  if (!std::filesystem::is_directory(folder.path)) return fail(ERROR_PATH_NOT_FOUND, INVALID_HANDLE_VALUE);
  bool isRoot = windowsPath(place).size() <= std::strlen("C:\\");
  auto names = namesIn(folder.path, whole.substr(end + 1), isRoot);
  auto search = std::make_shared<Finding>(std::move(folder), std::move(names));
  if (!search->next(*found)) return fail(ERROR_FILE_NOT_FOUND, INVALID_HANDLE_VALUE);
  return publish(std::move(search));
}

BOOL WINAPI FindNextFileA(HANDLE handle, LPWIN32_FIND_DATAA found) {
  auto search = find<Finding>(handle);
  if (!search) return FALSE;
  return search->next(*found) || fail(ERROR_NO_MORE_FILES);
}

BOOL WINAPI FindClose(HANDLE handle) {
  return find<Finding>(handle) && withdraw(handle);
}
