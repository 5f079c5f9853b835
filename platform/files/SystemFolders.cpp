#include <string>
#include <string_view>

#include "platform/include/fileapi.h"

namespace {

// The length without the NUL; of a buffer that is too short, the size needed.
UINT give(std::string_view path, LPSTR buffer, UINT size) {
  if (!buffer || size <= path.size()) return static_cast<UINT>(path.size() + 1);
  buffer[path.copy(buffer, size)] = '\0';
  return static_cast<UINT>(path.size());
}

}  // namespace

UINT WINAPI GetWindowsDirectoryA(LPSTR buffer, UINT size) {
  return give("C:\\WINDOWS", buffer, size);
}
UINT WINAPI GetSystemDirectoryA(LPSTR buffer, UINT size) {
  return give("C:\\WINDOWS\\system32", buffer, size);
}
DWORD WINAPI GetShortPathNameA(LPCSTR path, LPSTR buffer, DWORD size) {
  return GetFileAttributesA(path) == INVALID_FILE_ATTRIBUTES ? 0 : give(path, buffer, size);
}
DWORD WINAPI GetTempPathA(DWORD size, LPSTR buffer) {
  return give("C:\\WINDOWS\\TEMP\\", buffer, size);
}
DWORD WINAPI GetLogicalDriveStringsA(DWORD size, LPSTR buffer) {
  std::string all;
  for (char drive[] = "A:\\"; drive[0] <= 'Z'; ++drive[0])
    if (GetDriveTypeA(drive) != DRIVE_NO_ROOT_DIR) all.append(drive, sizeof drive);
  return give(all, buffer, size);
}
