/*
 * Answers where a special folder lies and makes it if asked. Three places are fixed; the rest come
 * from shellFolder(), whose empty answer becomes an invalid parameter.
 */
#include <cerrno>
#include <string>

#include "platform/base/LastError.h"
#include "platform/files/Links.h"
#include "platform/files/Paths.h"
#include "platform/include/shlobj.h"
#include "platform/shell/ShellFolders.h"

using namespace platform;

namespace {

std::string placeOf(int folder) {
  switch (folder) {
    case CSIDL_WINDOWS:
      return "C:\\WINDOWS";
    case CSIDL_SYSTEM:
      return "C:\\WINDOWS\\system32";
    case CSIDL_PROGRAM_FILES:
      return "C:\\Program Files";
    default:
      return shellFolder(folder);
  }
}

}  // namespace

BOOL WINAPI SHGetSpecialFolderPathA(HWND, LPSTR path, int folder, BOOL create) {
  std::string place = placeOf(folder);
  if (!path || place.empty()) return fail(ERROR_INVALID_PARAMETER);
  const bool isOwn =
      folder == CSIDL_DESKTOPDIRECTORY || folder == CSIDL_STARTMENU || folder == CSIDL_PROGRAMS;
  // Checked before the path is written or a folder made, and for one's own folders only.
  if (isOwn && isProfilePlanted()) return fail(ERROR_ACCESS_DENIED);
  // The caller's buffer must hold MAX_PATH characters, since no size is given.
  path[place.copy(path, MAX_PATH - 1)] = '\0';
  return !create || makeFolders(linuxPath(place)) ? TRUE : fail(codeOfErrno(errno));
}
