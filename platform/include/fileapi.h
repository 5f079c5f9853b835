#pragma once
// More about drives and files.

#include "winbase.h"

/// "C:\" and so on, each with its terminator, and one more behind the last. The length without that one; of a buffer
/// that is too short, the size needed.
PLATFORM_API DWORD WINAPI GetLogicalDriveStringsA(DWORD size, LPSTR buffer);
constexpr UINT DRIVE_UNKNOWN = 0;
constexpr UINT DRIVE_NO_ROOT_DIR = 1;
constexpr UINT DRIVE_FIXED = 3;
constexpr UINT DRIVE_CDROM = 5;
/// Of "D:\\", or of any path on it; null means the drive of the current directory. A disc drive is one also without a
/// disc.
PLATFORM_API UINT WINAPI GetDriveTypeA(LPCSTR root);
/// Of a drive's root. Drives have no names here; the number is another one for another disc. What is null is not told.
/// 21 for a disc drive without a disc.
PLATFORM_API BOOL WINAPI GetVolumeInformationA(LPCSTR root, LPSTR name, DWORD nameSize, LPDWORD serialNumber,
                                               LPDWORD longestName, LPDWORD flags, LPSTR fileSystem,
                                               DWORD fileSystemSize);
/// With its last backslash. The length, or the size needed. The folder need not be there.
PLATFORM_API DWORD WINAPI GetTempPathA(DWORD size, LPSTR buffer);
/// The copy is as new as it is; a file is none of itself (5). What could not be copied whole is not there afterwards.
PLATFORM_API BOOL WINAPI CopyFileA(LPCSTR from, LPCSTR to, BOOL onlyNew);
