/*
 * Answers questions about drives from the folders under "drives" in the computer's root. The
 * settings tell which letters are disc drives; such a drive exists even while its folder, the
 * disc, does not. Other drives exist only with their folder.
 */
#include "platform/files/Drives.h"

#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>

#include "platform/base/LastError.h"
#include "platform/files/Paths.h"
#include "platform/include/fileapi.h"

namespace platform {
namespace {

std::string folderOf(const std::string& place) {
  // Cuts a place after the drive letter: with the root "/r", "/r/drives/d/app1" becomes
  // "/r/drives/d", 2 + 9 characters. std::size counts the closing null, hence the 1.
  return place.substr(0, root().size() + std::size("/drives/c") - 1);
}

/// The disc in the drive is the drive's folder: it comes and goes.
bool isDiscDrive(const std::string& place) {
  // Compares the last character of that folder, the drive letter, so the place must not be empty.
  const auto all = computerSettings("disc");
  return std::ranges::find(all, folderOf(place).substr(folderOf(place).size() - 1)) != all.end();
}

void give(std::string_view text, LPSTR buffer, DWORD size) {
  // A text that is too long is cut, and always ended: "CDFS" in 4 bytes becomes "CDF".
  if (buffer && size) buffer[text.copy(buffer, size - 1)] = '\0';
}

}  // namespace

bool isWithoutDisc(const std::string& place) {
  return isDiscDrive(place) && access(folderOf(place).c_str(), F_OK) != 0;
}

}  // namespace platform

using namespace platform;

UINT WINAPI GetDriveTypeA(LPCSTR path) {
  const std::string place = linuxPath(path ? path : "C:\\");
  if (place.empty()) return DRIVE_NO_ROOT_DIR;
  if (isDiscDrive(place)) return DRIVE_CDROM;
  return access(folderOf(place).c_str(), F_OK) == 0 ? DRIVE_FIXED : DRIVE_NO_ROOT_DIR;
}

BOOL WINAPI GetVolumeInformationA(LPCSTR path, LPSTR name, DWORD nameSize, LPDWORD serialNumber,
                                  LPDWORD longestName, LPDWORD flags, LPSTR fileSystem,
                                  DWORD fileSystemSize) {
  const std::string place = linuxPath(path ? path : "C:\\");
  // Only the top of a drive has a volume; a folder on it is refused.
  if (place.empty() || place != folderOf(place)) return fail(ERROR_INVALID_NAME);
  struct stat folder;
  if (stat(place.c_str(), &folder) != 0)
    return fail(isWithoutDisc(place) ? ERROR_NOT_READY : ERROR_PATH_NOT_FOUND);
  give("", name, nameSize);
  give(isDiscDrive(place) ? "CDFS" : "NTFS", fileSystem, fileSystemSize);
  // The folder's inode number serves as serial number, cut to 32 bits.
  if (serialNumber) *serialNumber = static_cast<DWORD>(folder.st_ino);
  if (longestName) *longestName = MAX_PATH - 1;
  if (flags) *flags = 0;
  return TRUE;
}

// Nobody is asked for a disc unless a program asks, whatever the mode says.
UINT WINAPI SetErrorMode(UINT mode) {
  static std::atomic<UINT> now;
  return now.exchange(mode);
}
