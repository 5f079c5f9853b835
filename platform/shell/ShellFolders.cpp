/*
 * Decides where the folders of a profile lie, which depends on the Windows version reported, and
 * makes them. shellFolder and makeShellFolders use the same table and the same profile(), so a
 * folder is looked up where it was made. makeShellFolders also returns the SQL that enters the
 * places in the registry; running it is left to the caller.
 */
#include "platform/shell/ShellFolders.h"

#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>

#include "platform/base/Root.h"
#include "platform/files/Links.h"
#include "platform/files/Paths.h"
#include "platform/include/shlobj.h"

namespace platform {
namespace {

constexpr struct {
  int number;
  bool isOfAllUsers;
  const char* value;  // its name in the registry
  const char* place;
} kFolders[] = {{CSIDL_DESKTOPDIRECTORY, false, "Desktop", "\\Desktop"},
                {CSIDL_STARTMENU, false, "Start Menu", "\\Start Menu"},
                {CSIDL_PROGRAMS, false, "Programs", "\\Start Menu\\Programs"},
                {CSIDL_COMMON_DESKTOPDIRECTORY, true, "Common Desktop", "\\Desktop"},
                {CSIDL_COMMON_STARTMENU, true, "Common Start Menu", "\\Start Menu"},
                {CSIDL_COMMON_PROGRAMS, true, "Common Programs", "\\Start Menu\\Programs"}};

std::string userName() {
  char buffer[1024];
  passwd user{}, *found = nullptr;
  // On failure found stays null, and the number stands in for the name, as in "user-1000".
  getpwuid_r(geteuid(), &user, buffer, sizeof buffer, &found);
  return found ? found->pw_name : "user-" + std::to_string(geteuid());
}

std::string profiles(const OSVERSIONINFOA& version) {
  // Outside NT all users share one folder. Within NT, version 4 gives Profiles and version 5
  // Documents and Settings.
  if (version.dwPlatformId != VER_PLATFORM_WIN32_NT) return "C:\\WINDOWS";
  return version.dwMajorVersion < 5 ? "C:\\WINDOWS\\Profiles" : "C:\\Documents and Settings";
}

std::string profile(bool ofAllUsers) {
  OSVERSIONINFOA version{};
  // GetVersionExA refuses a structure whose size is not set.
  version.dwOSVersionInfoSize = sizeof version;
  GetVersionExA(&version);
  if (ofAllUsers) return profiles(version) + "\\All Users";
  return version.dwPlatformId == VER_PLATFORM_WIN32_NT ? profiles(version) + '\\' + userName()
                                                       : profiles(version);
}

std::string quoted(const std::string& text) {
  std::string result = "'";
  // SQL wants a quotation mark within a text doubled: it's becomes 'it''s'.
  for (char c : text) result.append(c == '\'' ? 2 : 1, c);
  return result + '\'';
}

}  // namespace

std::string shellFolder(int number) {
  for (const auto& folder : kFolders)
    if (folder.number == number) return profile(folder.isOfAllUsers) + folder.place;
  return "";
}

bool isProfilePlanted() {
  const std::string folder = profile(false);
  struct stat found;
  // lstat looks at a link itself and not at its target, so the link's own owner counts. A folder
  // that does not exist yet gives false.
  if (lstat(linuxPath(folder).c_str(), &found) != 0 || isTrusted(found.st_uid)) return false;
  static std::atomic<bool> isTold;
  // exchange lets only the first call print, even with several threads.
  if (!isTold.exchange(true))
    fprintf(stderr, "%s belongs to another user; an administrator can delete it\n", folder.c_str());
  return true;
}

std::string makeShellFolders(bool forAllUsers, int key) {
  // Every user makes his own folder there later, and may not take another's away.
  const std::string all = linuxPath(profile(true) + "\\..");
  // Only a folder made just now is changed. mkdir's mode is cut by the umask, so chmod sets it in
  // full: everybody may add entries, and the sticky bit keeps users from removing those of others.
  if (forAllUsers && mkdir(all.c_str(), 0755) == 0) chmod(all.c_str(), 0777 | S_ISVTX), inheritOwner(all);
  std::string entries;
  for (const auto& folder : kFolders) {
    if (folder.isOfAllUsers != forAllUsers) continue;
    const std::string place = profile(forAllUsers) + folder.place;
    makeFolders(linuxPath(place));
    // Rows are joined by commas. The table has folders of both kinds, so VALUES is not left empty.
    entries += (entries.empty() ? "" : ", ") + ("(" + std::to_string(key)) + ", " + quoted(folder.value) +
               ", 1, " + quoted(place) + ')';
  }
  return "INSERT INTO entries (key, name, type, data) VALUES " + entries + ';';
}

}  // namespace platform
