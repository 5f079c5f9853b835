// win.ini and its like: settings as texts, which people edit too.
//
//   [windows]
//   run=vr__vire.exe,clock.exe
//
// Names are found in any case. A change replaces the file, so nobody ever reads half of it; what is not changed
// stays as it was, letter by letter.

#include "platform/files/Profile.h"

#include <sys/stat.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

#include "platform/base/FileLock.h"
#include "platform/base/LastError.h"
#include "platform/files/Links.h"
#include "platform/files/NewFile.h"
#include "platform/files/Paths.h"
#include "platform/include/winbase.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

std::string_view trim(std::string_view text) {
  constexpr char kBlanks[] = " \t\r\n";
  size_t first = std::min(text.find_first_not_of(kBlanks), text.size());
  return text.substr(first, text.find_last_not_of(kBlanks) + 1 - first);
}

constexpr char kWinIni[] = "win.ini";

std::string placeOf(const std::string& name) {
  bool isBare = name.find_first_of("\\/:") == name.npos;
  return linuxPath(isBare ? "C:\\WINDOWS\\" + name : name);
}

class Profile {
public:
  explicit Profile(const std::string& place) {
    std::ifstream file(holdFile(place).path, std::ios::binary);
    for (std::string line; std::getline(file, line);) lines_.push_back(file.eof() ? line + '\r' : line);
  }

  /// The line of an entry; where it would be added when there is none, and then `found` is false.
  size_t find(std::string_view section, std::string_view key, bool& found) const {
    size_t i = 0, end = lines_.size();
    std::string header = '[' + foldCase(section) + ']';
    while (i < end && foldCase(trim(lines_[i])) != header) ++i;
    size_t last = i == end ? end : i + 1;  // behind what is not blank
    for (found = false; ++i < end && !trim(lines_[i]).starts_with('[');) {
      std::string_view line = lines_[i];
      found = foldCase(trim(line.substr(0, line.find('=')))) == foldCase(trim(key)) &&
              line.find('=') != line.npos;
      if (found) return i;
      if (!trim(line).empty()) last = i + 1;
    }
    return last;
  }

  /// Each with a zero behind it.
  std::string sections() const {
    std::string names;
    for (std::string_view line : lines_)
      if (line = trim(line); line.starts_with('[') && line.ends_with(']'))
        names.append(line.substr(1, line.size() - 2)).push_back('\0');
    return names;
  }

  std::string get(size_t line) const {
    return std::string(trim(lines_[line].substr(lines_[line].find('=') + 1)));
  }

  void set(std::string_view section, std::string_view key, const char* value) {
    bool found;
    size_t line = find(section, key, found);
    auto at = lines_.begin() + static_cast<ptrdiff_t>(line);
    if (found) at = lines_.erase(at);
    if (!value) return;
    if (!found && line == lines_.size() && !hasSection(section))
      at = lines_.insert(at, '[' + std::string(section) + "]\r") + 1;
    lines_.insert(at, std::string(trim(key)) + '=' + value + '\r');
  }

  std::string text() const {
    std::string text;
    for (auto& line : lines_) text += line + '\n';
    return text;
  }

private:
  bool hasSection(std::string_view section) const {
    std::string header = '[' + foldCase(section) + ']';
    return std::ranges::any_of(lines_, [&](auto& line) { return foldCase(trim(line)) == header; });
  }

  std::vector<std::string> lines_;
};

std::atomic<ProfileWriter> otherWriter = nullptr;

DWORD change(LPCSTR section, LPCSTR key, LPCSTR value, const std::string& place) {
  FolderLock alone("profiles/");
  // A rename asks only the folder: it would get round the rights of the file that it replaces.
  mode_t mode = kForAdministrators;
  if (Descriptor old = openPlace(place, O_RDWR | O_NONBLOCK)) {
    struct stat found;
    if (fstat(old, &found) != 0 || !S_ISREG(found.st_mode)) return ERROR_ACCESS_DENIED;
    mode = found.st_mode & kForEveryone;
  } else if (errno != ENOENT) {
    return codeOfErrno(errno);
  }
  HeldPlace name = holdName(place);
  if (!name.file) return errno == ENOENT ? ERROR_PATH_NOT_FOUND : codeOfErrno(errno);
  Profile profile(place);
  profile.set(section, key, value);
  return replaceFile(name.path, mode, profile.text());
}

}  // namespace

void platform::letOtherChangeProfiles(ProfileWriter writer) {
  otherWriter = writer;
}

DWORD WINAPI GetProfileStringA(LPCSTR section, LPCSTR key, LPCSTR otherwise, LPSTR buffer, DWORD size) {
  return GetPrivateProfileStringA(section, key, otherwise, buffer, size, kWinIni);
}

DWORD WINAPI GetPrivateProfileStringA(LPCSTR section, LPCSTR key, LPCSTR otherwise, LPSTR buffer, DWORD size,
                                      LPCSTR file) {
  if (!buffer || size == 0 || !file || (section && !key)) return fail<DWORD>(ERROR_INVALID_PARAMETER);
  Profile profile(placeOf(file));
  if (!section) {  // the names of all sections, and an empty one; a short buffer answers its size less 2
    std::string names = profile.sections();
    if (size < 2) return *buffer = '\0', 0;
    const size_t length = names.copy(buffer, size - 2);
    if (length < names.size()) buffer[length] = '\0';
    buffer[length < names.size() ? length + 1 : length] = '\0';
    return static_cast<DWORD>(length);
  }
  bool found;
  size_t line = profile.find(section, key, found);
  std::string value = found ? profile.get(line) : otherwise ? otherwise : "";
  bool isQuoted = value.size() > 1 && (value[0] == '"' || value[0] == '\'') && value.back() == value[0];
  if (found && isQuoted) value = value.substr(1, value.size() - 2);
  size_t length = value.copy(buffer, size - 1);
  buffer[length] = '\0';
  return static_cast<DWORD>(length);
}

BOOL WINAPI WriteProfileStringA(LPCSTR section, LPCSTR key, LPCSTR value) {
  return WritePrivateProfileStringA(section, key, value, kWinIni);
}

BOOL WINAPI WritePrivateProfileStringA(LPCSTR section, LPCSTR key, LPCSTR value, LPCSTR file) {
  if (!section || !key || !file) return fail(ERROR_INVALID_PARAMETER);
  std::string place = placeOf(file);
  if (place.empty()) return fail(ERROR_INVALID_NAME);
  DWORD code = change(section, key, value, place);
  const ProfileWriter writer = otherWriter;
  if (code == ERROR_ACCESS_DENIED && value && writer) code = writer(file, section, key, value);
  return code ? fail(code) : TRUE;
}
