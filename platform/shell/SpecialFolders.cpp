#include <filesystem>
#include <string>

#include "platform/base/LastError.h"
#include "platform/files/Paths.h"
#include "platform/include/shlobj.h"

using namespace platform;

namespace {

// Where the folders of all users lie.
std::string allUsers() {
  OSVERSIONINFOA version{};
  version.dwOSVersionInfoSize = sizeof version;
  GetVersionExA(&version);
  if (version.dwPlatformId != VER_PLATFORM_WIN32_NT) return "C:\\WINDOWS\\All Users";
  return version.dwMajorVersion < 5 ? "C:\\WINDOWS\\Profiles\\All Users"
                                    : "C:\\Documents and Settings\\All Users";
}

std::string placeOf(int folder) {
  switch (folder) {
    case CSIDL_COMMON_PROGRAMS:
      return allUsers() + "\\Start Menu\\Programs";
    case CSIDL_COMMON_DESKTOPDIRECTORY:
      return allUsers() + "\\Desktop";
    case CSIDL_WINDOWS:
      return "C:\\WINDOWS";
    case CSIDL_SYSTEM:
      return "C:\\WINDOWS\\system32";
    case CSIDL_PROGRAM_FILES:
      return "C:\\Program Files";
    default:
      return "";
  }
}

}  // namespace

BOOL WINAPI SHGetSpecialFolderPathA(HWND, LPSTR path, int folder, BOOL create) {
  std::string place = placeOf(folder);
  if (!path || place.empty()) return fail(ERROR_INVALID_PARAMETER);
  path[place.copy(path, MAX_PATH - 1)] = '\0';
  std::error_code error;
  if (create) std::filesystem::create_directories(linuxPath(place), error);
  return error ? fail(codeOfErrno(error.value())) : TRUE;
}
